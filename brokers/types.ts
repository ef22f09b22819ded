/** One brokerage account. Amounts and times are texts, as the service sends them. */
export interface BrokerAccount {
  /** The broker's id, a colon, and the broker's own id of the account. */
  account_id: string;
  /** "paper" only for the built-in paper account. */
  broker: string;
  name: string;
  nickname?: string;
  /** Masked by the service. */
  account_no?: string;
  mode: 'live' | 'paper';
  /** "needs_reauth": the broker's permission has run out. */
  status: 'active' | 'needs_reauth';
  access: 'trade' | 'read';
  currency: string;
  /** The empty text until the first sync. */
  total_equity: string;
  day_pnl?: string;
  day_pnl_ratio?: string | number;
  /** Time of the last sync. */
  as_of: string;
  bound_at?: string;
  logo_url?: string;
  sync_state: string;
  can_disconnect: boolean;
}
