import type { BrokerEntryContext } from './brokerUiStore';

/** What reports call the place where an action began. */
export const ENTRY_POINT: Record<BrokerEntryContext['entry'], string> = {
  home: 'composer_chip',
  chat: 'composer_chip',
  brief: 'home_brief',
  promo: 'promo_chip',
  mine: 'my_accounts',
  guide: 'chat_guide',
  order: 'order_guard',
};
