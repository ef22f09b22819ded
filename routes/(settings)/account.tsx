import { PlainScreen } from '@/shell/ui-kit/PlainScreen';

export default function SettingsAccount() {
  return <PlainScreen title="Account" />;
}
