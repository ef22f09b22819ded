import { Stack } from 'expo-router';

import { WithAuthGuard } from '@/signin/AuthGuard';

export default function SettingsGroupLayout() {
  return (
    <WithAuthGuard>
      <Stack screenOptions={{ headerShown: false }} />
    </WithAuthGuard>
  );
}
