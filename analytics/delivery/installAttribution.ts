import AsyncStorage from '@react-native-async-storage/async-storage';

import { parseJsonRecord, trimmedText } from '@/service/utils/unknownValues';
import { INSTALL_ATTRIBUTION_KEY } from '@/session/storage/storageKeys';

import { type AcqTouch, buildAcqProfileProps, buildFirstTouchProfileProps, touchFromUtm } from '../acquisition';
import {
  registerSuperProperties,
  sensorsFlushNative,
  sensorsProfileSetNative,
  sensorsProfileSetOnceNative,
} from './sensorsClient';

/** What the attribution service tells of an install or a link. A field that is no text counts as absent. */
export type ConversionData = Readonly<Record<string, unknown>>;

export interface InstallAttribution {
  /** Empty when only the campaign is known. */
  mediaSource: string;
  campaign?: string;
  afStatus?: string;
}

let cached: InstallAttribution | null = null;

function toAttribution(mediaSource: unknown, campaign: unknown, afStatus: unknown): InstallAttribution {
  const attribution: InstallAttribution = { mediaSource: trimmedText(mediaSource) };
  if (trimmedText(campaign)) attribution.campaign = trimmedText(campaign);
  if (trimmedText(afStatus)) attribution.afStatus = trimmedText(afStatus);
  return attribution;
}

const installProperties = ({ mediaSource, campaign, afStatus }: InstallAttribution) => ({
  ...(mediaSource && { install_media_source: mediaSource }),
  ...(campaign && { install_campaign: campaign }),
  ...(afStatus && { install_af_status: afStatus }),
});

const firstTouchProperties = (touch: AcqTouch) => ({
  ...buildAcqProfileProps(touch),
  ...buildFirstTouchProfileProps(touch),
});

export function resolveAppsFlyerMediaSource(data: ConversionData): string | undefined {
  const named = trimmedText(data.media_source) || trimmedText(data.pid);
  return named || (trimmedText(data.af_status).toLowerCase() === 'organic' ? 'organic' : undefined);
}

export function touchFromAppsFlyer(data: ConversionData): AcqTouch | undefined {
  const mediaSource = resolveAppsFlyerMediaSource(data);
  const campaign = trimmedText(data.campaign);
  const channel = trimmedText(data.af_channel) || trimmedText(data.channel);
  if (!mediaSource && !campaign && !channel) return undefined;
  return touchFromUtm({
    utm_source: mediaSource || channel,
    utm_medium: trimmedText(data.af_status),
    utm_campaign: campaign,
    utm_content: trimmedText(data.af_ad) || trimmedText(data.af_sub4),
  });
}

async function keepAttribution(attribution: InstallAttribution) {
  cached = attribution;
  try {
    await AsyncStorage.setItem(INSTALL_ATTRIBUTION_KEY, JSON.stringify(attribution));
  } catch {
    // It then lasts until the app ends.
  }
}

/** The profile keeps the first delivery, apart from the last touch. The events follow the newest one. */
export async function applyAppsFlyerInstallAttribution(data: ConversionData): Promise<void> {
  const attribution = toAttribution(resolveAppsFlyerMediaSource(data), data.campaign, data.af_status);
  if (attribution.mediaSource || attribution.campaign) {
    await keepAttribution(attribution);
    const install = installProperties(attribution);
    sensorsProfileSetOnceNative(install);
    registerSuperProperties(install);
  }
  const touch = touchFromAppsFlyer(data);
  if (touch) {
    const first = firstTouchProperties(touch);
    const last = buildAcqProfileProps(null, touch);
    sensorsProfileSetOnceNative(first);
    sensorsProfileSetNative(last);
    registerSuperProperties({ ...first, ...last });
  }
  sensorsFlushNative();
}

async function readStoredAttribution() {
  try {
    const stored = parseJsonRecord(await AsyncStorage.getItem(INSTALL_ATTRIBUTION_KEY));
    return stored ? toAttribution(stored.mediaSource, stored.campaign, stored.afStatus) : null;
  } catch {
    return null;
  }
}

export async function getCachedInstallAttribution(): Promise<InstallAttribution | null> {
  if (cached) return cached;
  const stored = await readStoredAttribution();
  // A delivery during the read is the newer one.
  return (cached ??= stored);
}

export function registerInstallAttributionSuperProperties(attribution: InstallAttribution | null) {
  if (!attribution) return;
  const properties = {
    ...installProperties(attribution),
    ...firstTouchProperties({ source: attribution.mediaSource, campaign: attribution.campaign }),
  };
  if (Object.keys(properties).length > 0) registerSuperProperties(properties);
}
