import { Text, View } from 'react-native';

import { lineIcon } from '@/shell/ui-kit/icons';
import { useIsDarkMode } from '@/shell/ui-kit/theme';

import type { CardVariant } from '../kit/CardPressable';
import { CHAT_CARD_CLASS } from '../kit/styles';
import { OrderCardShell } from './orderCardParts';

const ICON = { size: 17, strokeWidth: 2 };
const PadlockIcon = lineIcon(
  'M7 10.5h10a2.5 2.5 0 0 1 2.5 2.5v5a2.5 2.5 0 0 1-2.5 2.5H7A2.5 2.5 0 0 1 4.5 18v-5A2.5 2.5 0 0 1 7 10.5M8 10.5v-3a4 4 0 0 1 8 0v3',
  ICON,
);
const AlertIcon = lineIcon('M3.5 12a8.5 8.5 0 1 0 17 0 8.5 8.5 0 1 0-17 0M12 7.5V13M12 16.5v.01', ICON);

interface PrivateCardNoticeProps {
  title: string;
  description: string;
  variant?: 'private' | 'failed';
  layout?: CardVariant;
}

/** Stands in the place of an order that cannot be shown. */
export function PrivateCardNotice({
  title,
  description,
  variant = 'private',
  layout = 'single',
}: PrivateCardNoticeProps) {
  const color = useIsDarkMode() ? 'rgba(255,255,255,0.56)' : 'rgba(0,0,0,0.48)';
  return (
    <OrderCardShell single={layout === 'single'}>
      <View className="flex-row items-center gap-3 p-4">
        <View className={CHAT_CARD_CLASS.orderHeaderLogo}>
          {variant === 'private' ? <PadlockIcon color={color} /> : <AlertIcon color={color} />}
        </View>
        <View className="min-w-0 flex-1">
          <Text numberOfLines={1} className={CHAT_CARD_CLASS.orderHeaderName}>
            {title}
          </Text>
          <Text className="mt-0.5 text-[12px] leading-[16px] text-ink-soft">{description}</Text>
        </View>
      </View>
    </OrderCardShell>
  );
}
