/** What the assistant may do with an account: place orders too, or only read its holdings. */
export type BrokerAccess = 'trade' | 'read';

export interface BrokerDefinition {
  id: string;
  name: string;
  access: BrokerAccess;
}

export const BROKERS: readonly BrokerDefinition[] = [
  { id: 'quintara', name: 'Quintara', access: 'trade' },
  { id: 'robinhood', name: 'Robinhood', access: 'read' },
  { id: 'ibkr', name: 'IBKR', access: 'read' },
  { id: 'webull', name: 'Webull', access: 'read' },
  { id: 'moomoo', name: 'Moomoo', access: 'read' },
  { id: 'public', name: 'Public', access: 'read' },
  { id: 'alpaca', name: 'Alpaca', access: 'read' },
];
