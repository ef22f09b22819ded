import { localAddress } from './localAddress';

export interface LinksFacility {
  /** Rejects when nothing on the device opens the address. */
  openLink(address: string): Promise<void>;
  canOpenLink(address: string): Promise<boolean>;
  openAppSettings(): Promise<void>;
  /** Hands a file, by its content address, to an app that shows this type. */
  openFile(contentAddress: string, mimeType: string): Promise<void>;
}

// Loaded at first use, so that the rules around links also load in plain Node.
const linking = () => require('expo-linking') as typeof import('expo-linking');

const FLAG_GRANT_READ_URI_PERMISSION = 1;

export const openLink: LinksFacility['openLink'] = async (address) => {
  await linking().openURL(localAddress(address));
};
export const canOpenLink: LinksFacility['canOpenLink'] = (address) => linking().canOpenURL(address);
export const openAppSettings: LinksFacility['openAppSettings'] = () => linking().openSettings();
export const openFile: LinksFacility['openFile'] = async (contentAddress, mimeType) => {
  // Only files need it, and links are opened everywhere.
  const { startActivityAsync } = await import('expo-intent-launcher');
  await startActivityAsync('android.intent.action.VIEW', {
    data: contentAddress,
    type: mimeType,
    flags: FLAG_GRANT_READ_URI_PERMISSION,
  });
};
