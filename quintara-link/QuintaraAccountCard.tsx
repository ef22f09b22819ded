/*
 * Joins the state that useLinkedAccountCard returns with the caller's handlers in one native card;
 * the handlers are spread last, so they win over a field of the same name.
 */
import type { QuintaraAccountCardProps } from '@/chat/cards/quintara/accountCardProps';
import { NativeQuintaraAccountCard } from '@/chat/cards/quintara/NativeQuintaraAccountCard';

import { useLinkedAccountCard } from './useLinkedAccountCard';

type CardActions = Pick<QuintaraAccountCardProps, 'onPressBind' | 'onPressSwitch' | 'onPressUnbind' | 'isSwitching'>;

/** The linked account, or the offer to link one. */
export function QuintaraAccountCard(actions: CardActions) {
  const content = useLinkedAccountCard();
  return <NativeQuintaraAccountCard {...content} {...actions} />;
}
