import { useEffect } from 'react';
import { AppState } from 'react-native';

import { loadTrackingPermission } from '@/platform/trackingPermission';

let hasRun = false;

async function request() {
  try {
    const permission = loadTrackingPermission();
    if (!permission) return;
    const { status } = await permission.getTrackingPermissionsAsync();
    if (status === 'undetermined') await permission.requestTrackingPermissionsAsync();
  } catch (error) {
    console.warn('[att] request failed', error);
  }
}

/** Asks once, and only while the app is in front: the system shows no dialog otherwise. */
export function ensureTrackingTransparencyRequested() {
  if (hasRun) return;
  hasRun = true;
  if (AppState.currentState === 'active') return void request();
  const subscription = AppState.addEventListener('change', (state) => {
    if (state !== 'active') return;
    subscription.remove();
    void request();
  });
}

export function useTrackingTransparencyInit() {
  useEffect(ensureTrackingTransparencyRequested, []);
}
