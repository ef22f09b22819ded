import { PlainScreen } from '@/shell/PlainScreen';

export default function BrokerAccounts() {
  return <PlainScreen title="My accounts" />;
}
