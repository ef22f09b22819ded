import { View } from 'react-native';

import type { QuintaraAccountCardProps } from './accountCardProps';
import { BindPanel } from './BindPanel';
import { BoundAccount } from './BoundAccount';
import { useCardMeasures } from './useCardMeasures';

export type {
  QuintaraAccountCardLabels,
  QuintaraAccountCardOption,
  QuintaraAccountCardProps,
} from './accountCardProps';

/** The state of the link to the brokerage account, with its actions. All that it shows and does comes from outside. */
export function NativeQuintaraAccountCard(props: QuintaraAccountCardProps) {
  const measures = useCardMeasures();
  switch (props.status) {
    case 'loading':
      return <View aria-busy className="mt-1.5 mb-3.5 min-h-[70px] rounded-[22px] bg-[#f6f6f6]" />;
    case 'unbound':
      return <BindPanel {...props} />;
    default:
      return <BoundAccount {...props} measures={measures} />;
  }
}
