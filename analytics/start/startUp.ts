import AsyncStorage from '@react-native-async-storage/async-storage';
import { useEffect } from 'react';

import { configureActivationTracking } from '@/analytics/activation';
import { useFacebookInit } from '@/analytics/delivery/facebook';
import { log2sensors } from '@/analytics/delivery/sensorsClient';
import { initSensorsNative } from '@/analytics/delivery/sensorsStart';
import { usePageViewTracking } from '@/analytics/pageViews';
import { type AuthState, buildCommonProps, configureVeltaAnalytics } from '@/analytics/session';
import { useLocaleStore } from '@/i18n/localeStore';
import { reportOrphanedBindFlow } from '@/quintara-link/bindFlows';
import { isProductionApp } from '@/service/appEnv';
import { useAuthStore } from '@/session/authStore';

import { trackAppFirstOpenOnce } from './firstOpen';
import { useChatCardSensorsBridge, usePlaceOrderSensorsBridge, useQueryResponseSensorsBridge } from './trackerBridges';
import { useTrackingTransparencyInit } from './trackingTransparency';
import { useFirebaseInit } from './useFirebaseInit';

export const ACTIVATION_STORE_KEY = '@velta_native/activation_v1_client';

const getAuthState = (): AuthState => (useAuthStore.getState().token ? 'logged_in' : 'guest');

export function configureNativeVeltaAnalytics() {
  configureActivationTracking({
    store: {
      get: () => AsyncStorage.getItem(ACTIVATION_STORE_KEY),
      set: (mark) => AsyncStorage.setItem(ACTIVATION_STORE_KEY, mark),
    },
    track: (event, properties) => log2sensors(event, { ...buildCommonProps(), ...properties }),
    getAuthState,
  });
  configureVeltaAnalytics({
    platform: 'android',
    environment: isProductionApp() ? 'prod' : 'staging',
    getLocale: () => useLocaleStore.getState().locale,
    getAuthState,
  });
}

// Screens may report before the root layout has mounted.
configureNativeVeltaAnalytics();

const logStartFailure = (error: unknown) => console.warn('[sensors] init failed', error);

async function startSensors() {
  configureNativeVeltaAnalytics();
  await initSensorsNative();
  reportOrphanedBindFlow().catch(logStartFailure);
  await trackAppFirstOpenOnce();
}

export function useSensorsInit() {
  useEffect(() => {
    startSensors().catch(logStartFailure);
  }, []);
}

/** All that analytics does when the root layout mounts; the order is fixed. */
export function useAnalyticsStartUp() {
  useTrackingTransparencyInit();
  useFacebookInit();
  useFirebaseInit();
  useSensorsInit();
  usePageViewTracking();
  usePlaceOrderSensorsBridge();
  useQueryResponseSensorsBridge();
  useChatCardSensorsBridge();
}
