import { startActivityAsync } from 'expo-intent-launcher';
import * as Linking from 'expo-linking';

export interface LinksFacility {
  /** Rejects when nothing on the device opens the address. */
  openLink(address: string): Promise<void>;
  canOpenLink(address: string): Promise<boolean>;
  openAppSettings(): Promise<void>;
  /** Hands a file, by its content address, to an app that shows this type. */
  openFile(contentAddress: string, mimeType: string): Promise<void>;
}

const FLAG_GRANT_READ_URI_PERMISSION = 1;

export const openLink: LinksFacility['openLink'] = async (address) => {
  await Linking.openURL(address);
};
export const canOpenLink: LinksFacility['canOpenLink'] = (address) => Linking.canOpenURL(address);
export const openAppSettings: LinksFacility['openAppSettings'] = () => Linking.openSettings();
export const openFile: LinksFacility['openFile'] = async (contentAddress, mimeType) => {
  await startActivityAsync('android.intent.action.VIEW', {
    data: contentAddress,
    type: mimeType,
    flags: FLAG_GRANT_READ_URI_PERMISSION,
  });
};
