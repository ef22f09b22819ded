import { PlainScreen } from '@/shell/PlainScreen';

export default function SettingsAccount() {
  return <PlainScreen title="Account" />;
}
