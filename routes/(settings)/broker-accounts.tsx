import { SettingsLayout } from '@/settings/kit/SettingsLayout';

export default function BrokerAccounts() {
  return <SettingsLayout title="My accounts" />;
}
