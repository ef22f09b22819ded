import { PlainScreen } from '@/shell/ui-kit/PlainScreen';

export default function BrokerAccounts() {
  return <PlainScreen title="My accounts" />;
}
