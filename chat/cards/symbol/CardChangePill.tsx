import clsx from 'clsx';
import { Text, View } from 'react-native';

import type { CardVariant } from '../kit/CardPressable';
import { CHAT_CARD_CLASS } from '../kit/styles';
import { type ChangeTone, formatChangePercent, getChangeTone } from './quoteTexts';

const TONES: Record<ChangeTone, { backgroundColor: string; color: string }> = {
  ferrix: { backgroundColor: 'transparent', color: '#0a0a0a' },
  neutral: { backgroundColor: 'transparent', color: '#111111' },
  up: { backgroundColor: 'rgba(29,185,106,0.13)', color: '#167A42' },
  down: { backgroundColor: 'rgba(224,53,53,0.10)', color: '#B83A28' },
};

interface CardChangePillProps {
  /** In percent. */
  value?: number | null;
  isFerrix?: boolean;
  variant: CardVariant;
  className?: string;
}

export function CardChangePill({ value, isFerrix, variant, className }: CardChangePillProps) {
  const { backgroundColor, color } = TONES[getChangeTone(value, isFerrix)];
  const isSingle = variant === 'single';
  return (
    <View
      className={clsx(isSingle ? CHAT_CARD_CLASS.changePill : CHAT_CARD_CLASS.changePillMulti, className)}
      style={{ backgroundColor }}
    >
      <Text
        numberOfLines={1}
        className="text-[11px] font-bold tabular-nums"
        style={{ color, lineHeight: isSingle ? 11 : 12, includeFontPadding: false }}
      >
        {formatChangePercent(value)}
      </Text>
    </View>
  );
}
