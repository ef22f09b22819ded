export interface UpdatesFacility {
  /** False in builds whose code comes from the development server, or that have no certificate for updates. */
  isEnabled(): boolean;
  /** The channel that the installed package asks for updates. */
  channel(): string | null;
  /** Whether the code inside the installed package runs, not a downloaded update. */
  isEmbeddedLaunch(): boolean;
  updateId(): string | null;
  runtimeVersion(): string | null;
  createdAt(): Date | null;
  manifest(): unknown;
  check(): Promise<{ isAvailable: boolean; isRollBackToEmbedded?: boolean }>;
  download(): Promise<{ isNew: boolean; isRollBackToEmbedded?: boolean }>;
  /** Starts the app anew with the newest code it has. */
  restart(): Promise<void>;
}

// Loaded at first use, so that the rules around updates also load in plain Node.
const expoUpdates = () => require('expo-updates') as typeof import('expo-updates');

export const updates: UpdatesFacility = {
  isEnabled: () => expoUpdates().isEnabled,
  channel: () => expoUpdates().channel,
  isEmbeddedLaunch: () => expoUpdates().isEmbeddedLaunch,
  updateId: () => expoUpdates().updateId,
  runtimeVersion: () => expoUpdates().runtimeVersion,
  createdAt: () => expoUpdates().createdAt,
  manifest: () => expoUpdates().manifest,
  check: () => expoUpdates().checkForUpdateAsync(),
  download: () => expoUpdates().fetchUpdateAsync(),
  restart: () => expoUpdates().reloadAsync(),
};
