import { PlainScreen } from '@/shell/ui-kit/PlainScreen';

export default function BrokerAccount() {
  return <PlainScreen title="My account" />;
}
