import type { ReactNode } from 'react';
import { View } from 'react-native';

import { useFonts } from '@/platform/fonts';

import { AUTH_FACES } from './authFaces';

/** Whether texts can be drawn. A face that can't be loaded gives way to the system's, it does not lock people out. */
export function useAuthFonts(): boolean {
  const [loaded, failure] = useFonts(AUTH_FACES);
  return loaded || failure !== null;
}

export function AuthFontsGate({ children }: { children: ReactNode }) {
  return useAuthFonts() ? children : <View className="flex-1 bg-surface" />;
}
