import { Pressable } from 'react-native';

import { LineIcon } from '@/shell/ui-kit/icons';

import { useBrokerCopy, useHideAmounts } from '../../core/accounts';
import type { BrokerAccount } from '../../core/brokers';
import { formatMoney, HIDDEN_AMOUNT } from '../../core/format';
import { useBrokerTone } from './tone';

const EYE = 'M2 12s3.6-7 10-7 10 7 10 7-3.6 7-10 7S2 12 2 12zM9 12a3 3 0 1 0 6 0 3 3 0 1 0-6 0';
const STROKE = 'M4 4l16 16';

export const amountText = ({ total_equity, currency }: BrokerAccount, hidden: boolean) =>
  hidden ? HIDDEN_AMOUNT : formatMoney(total_equity, currency);

interface EyeButtonProps {
  hidden: boolean;
  onPress: () => void;
  label: string;
  size?: number;
}

export function EyeButton({ hidden, onPress, label, size = 18 }: EyeButtonProps) {
  const { tone } = useBrokerTone();
  return (
    <Pressable role="button" aria-label={label} hitSlop={10} onPress={onPress} className="p-1 active:opacity-60">
      <LineIcon d={hidden ? EYE + STROKE : EYE} size={size} color={tone.mute} />
    </Pressable>
  );
}

/** Hides or shows the amounts everywhere. */
export function SheetEye() {
  const t = useBrokerCopy();
  const [hidden, toggle] = useHideAmounts();
  return <EyeButton hidden={hidden} onPress={toggle} label={t(hidden ? 'showAmounts' : 'hideAmounts')} />;
}
