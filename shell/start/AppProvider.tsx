import { BottomSheetModalProvider } from '@gorhom/bottom-sheet';
import { type ReactNode, useEffect } from 'react';

import { ensureCardApisInitialized } from '@/chat/cards/startup';
import { NotificationHost } from '@/notifications/NotificationHost';
import { useProNotificationEvents } from '@/notifications/useProNotificationEvents';
import { CAN_CLEAR_WEB_VIEW_CACHE } from '@/platform/webViewSession';
import { ToastProvider } from '@/service/toast/ToastProvider';
import { PrivacyPolicyConsentHost } from '@/shell/consent/PrivacyPolicyConsentHost';

import { DataCacheProvider } from './DataCacheProvider';
import { HomeFontsProvider } from './HomeFontsProvider';
import { DeepLinkHandler } from './links/DeepLinkHandler';
import { ThemeContextProvider } from './ThemeContextProvider';
import { WebViewCacheJanitor } from './WebViewCacheJanitor';

/** What every screen stands in. Nothing inside exists before the fonts are there. */
export function AppProvider({ children }: { children: ReactNode }) {
  useProNotificationEvents();
  useEffect(ensureCardApisInitialized, []);
  return (
    <HomeFontsProvider>
      <ThemeContextProvider>
        <DataCacheProvider>
          <BottomSheetModalProvider>
            <ToastProvider>
              {CAN_CLEAR_WEB_VIEW_CACHE && <WebViewCacheJanitor />}
              <DeepLinkHandler />
              <PrivacyPolicyConsentHost />
              <NotificationHost />
              {children}
            </ToastProvider>
          </BottomSheetModalProvider>
        </DataCacheProvider>
      </ThemeContextProvider>
    </HomeFontsProvider>
  );
}
