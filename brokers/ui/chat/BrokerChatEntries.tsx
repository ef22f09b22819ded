import { AccountSwitchDivider } from '@/chat/screen/messages/AccountSwitchDivider';

import { useBrokerTone } from '../atoms/tone';
import type { BrokerChatEntry, BrokerChatItem } from '../brokerChatStore';
import { brokerViews } from '../brokerViews';

interface InsertProps {
  chatKey: string;
  /** Asks about a card's finding, in place of sending the question to the chat. */
  onWhy?: (question: string) => void;
}

export function BrokerChatItemView({ item, ...props }: InsertProps & { item: BrokerChatItem }) {
  const { isDark } = useBrokerTone();
  if (item.kind === 'tip') return <AccountSwitchDivider kind={item.tone} label={item.text} isDark={isDark} />;
  return item.kind === 'discovery' ? <brokerViews.DiscoveryItemView item={item} {...props} /> : null;
}

/** Draws what the brokers have put between the messages. */
export const BrokerChatEntries = ({ entries, ...props }: InsertProps & { entries: BrokerChatEntry[] }) => (
  <>
    {entries.map(({ item }) => (
      <BrokerChatItemView key={item.id} item={item} {...props} />
    ))}
  </>
);
