import AsyncStorage from '@react-native-async-storage/async-storage';

import { getVeltaWebsiteBaseUrl } from '@/service/websiteUrls';
import { APP_SCHEMES } from '@/session/deepLinks';
import { DOWNLOAD_CHANNEL_BOUND_KEY } from '@/session/storage/storageKeys';

import { captureInviteCodeFromUrl } from './inviteCode';
import { getAnalyticsClient, registerSuperProperties } from './sensorsClient';

type LaunchChannel = 'app_icon' | 'deeplink' | 'other';

export const DEFAULT_DOWNLOAD_CHANNEL = 'google_play';

/** The store from which this installation came; null when that could not be settled. */
export async function bindDownloadChannelOnFirstLaunch(): Promise<string | null> {
  try {
    const bound = await AsyncStorage.getItem(DOWNLOAD_CHANNEL_BOUND_KEY);
    const channel = bound || DEFAULT_DOWNLOAD_CHANNEL;
    const properties = { store: channel, download_channel: channel };
    // The client itself: a profile that did not take the channel must not count as bound.
    const client = getAnalyticsClient();
    if (!bound) client?.setProfile(properties);
    client?.registerSuperProperties(properties);
    if (!bound) await AsyncStorage.setItem(DOWNLOAD_CHANNEL_BOUND_KEY, channel);
    return channel;
  } catch (error) {
    console.warn('[sensors] bind store/download_channel failed', error);
    return null;
  }
}

/** Whether an address opens the app: one of its own schemes, or an "app" page of the product's website. */
export function isVeltaAppOpenUrl(address: string): boolean {
  if (!address) return false;
  try {
    const url = new URL(address.includes('://') ? address : `https://${address.replace(/^\//, '')}`);
    if (APP_SCHEMES.includes(url.protocol.slice(0, -1))) return true;
    const isWebsite = url.protocol === 'https:' && url.hostname === new URL(getVeltaWebsiteBaseUrl()).hostname;
    return isWebsite && url.pathname.toLowerCase().split('/').includes('app');
  } catch {
    return false;
  }
}

function launchChannelOf(url: string | null): LaunchChannel {
  if (!url) return 'app_icon';
  return isVeltaAppOpenUrl(url) || /:\/\/oauth\/|utm_|af_/.test(url) ? 'deeplink' : 'other';
}

async function readLaunchUrl() {
  try {
    // Loaded at first use, so that the rules around links also load in plain Node.
    return await (require('expo-linking') as typeof import('expo-linking')).getInitialURL();
  } catch {
    return null;
  }
}

/** Notes how the app was opened: by this address, or else by the one that the system names. */
export async function registerLaunchChannel(url?: string | null): Promise<LaunchChannel> {
  const launchUrl = url ?? (await readLaunchUrl());
  if (launchUrl) await captureInviteCodeFromUrl(launchUrl);
  const channel = launchChannelOf(launchUrl);
  registerSuperProperties({ launch_channel: channel });
  return channel;
}

/** The same for an address that arrives while the app runs. */
export function updateLaunchChannelFromUrl(url: string) {
  void captureInviteCodeFromUrl(url);
  registerSuperProperties({ launch_channel: launchChannelOf(url) });
}
