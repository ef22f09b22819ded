/** What a browser test may set before the page loads, and read or call afterwards. */
export interface PlatformControls {
  /** Slows secure storage down, or makes it fail. */
  secureStore?: { delayMs?: number; fail?: boolean };
  /** Presses the phone's back button. */
  back?: () => void;
  /** Height of the soft keyboard; 0 or absent while it is hidden. */
  keyboardHeight?: number;
  notifications?: {
    /** "open", the default, can still be asked for; "refused" holds for good. */
    permission?: 'open' | 'granted' | 'refused';
    /** What the person makes of the system's dialog; they allow unless told otherwise. */
    answer?: 'granted' | 'refused';
    /** The notifications on display, oldest first. */
    shown?: { identifier: string; channelId?: string; title?: string | null; body?: string | null }[];
  };
  /** Delivers a push that carries only data: to the background task while the page is hidden. */
  push?: (data: Record<string, unknown>) => Promise<void>;
  /** Addresses handed to the system, oldest first. */
  opened?: string[];
  /** Schemes of the other apps that count as installed, such as "quintara". */
  apps?: string[];
  /** Results of the update service, and how often the app was restarted. */
  updates?: { enabled?: boolean; available?: boolean; failure?: string; restarts?: number };
}

declare global {
  interface Window {
    platformControls?: PlatformControls;
  }
}

/** The browser twins read their orders here at each use, since a test may change them at any time. */
export function platformControls(): PlatformControls {
  if (typeof window === 'undefined') return {};
  return (window.platformControls ??= {});
}
