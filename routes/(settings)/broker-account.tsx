import { SettingsLayout } from '@/settings/kit/SettingsLayout';

export default function BrokerAccount() {
  return <SettingsLayout title="My account" />;
}
