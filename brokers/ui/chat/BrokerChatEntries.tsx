import type { BrokerChatEntry } from '../brokerChatStore';

interface BrokerChatEntriesProps {
  entries: BrokerChatEntry[];
  chatKey: string;
  /** Asks about a card's finding. */
  onWhy?: (question: string) => void;
}

/** Draws what the brokers have put between the messages. They put nothing there yet. */
export const BrokerChatEntries = (_props: BrokerChatEntriesProps) => null;
