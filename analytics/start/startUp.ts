import AsyncStorage from '@react-native-async-storage/async-storage';
import { useEffect } from 'react';

import { configureActivationTracking } from '@/analytics/activation';
import { useFacebookInit } from '@/analytics/delivery/facebook';
import { log2sensors } from '@/analytics/delivery/sensorsClient';
import { initSensorsNative } from '@/analytics/delivery/sensorsStart';
import { usePageViewTracking } from '@/analytics/pageViews';
import { type AuthState, buildCommonProps, configureVeltaAnalytics } from '@/analytics/session';
import { useLocaleStore } from '@/i18n/localeStore';
import { isProductionApp } from '@/service/appEnv';
import { useAuthStore } from '@/session/authStore';

import { useChatCardSensorsBridge, usePlaceOrderSensorsBridge, useQueryResponseSensorsBridge } from './trackerBridges';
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

/** Android grants the tracking permission without a question. */
export function useTrackingTransparencyInit() {}

export function useSensorsInit() {
  useEffect(() => {
    configureNativeVeltaAnalytics();
    initSensorsNative().catch((error: unknown) => console.warn('[sensors] init failed', error));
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
