import { Stack } from 'expo-router';

import { WithAuthGuard } from '@/session/AuthGuard';

export default function SettingsGroupLayout() {
  return (
    <WithAuthGuard>
      <Stack screenOptions={{ headerShown: false }} />
    </WithAuthGuard>
  );
}
