import type { BrokerAccount } from '../../core/brokers';
import { accountTrackProps, trackBrokerCta } from '../../core/tracking';
import { reauthAccount } from '../actions';

export function reconnectForBrief(account: BrokerAccount) {
  trackBrokerCta('app_home', 'btn_broker_reauth', accountTrackProps(account));
  void reauthAccount(account, { entry: 'brief' });
}
