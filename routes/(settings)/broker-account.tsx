import { PlainScreen } from '@/shell/PlainScreen';

export default function BrokerAccount() {
  return <PlainScreen title="My account" />;
}
