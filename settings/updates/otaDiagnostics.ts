/*
 * Collects what the debug panel shows: a snapshot of the running build, and two probes that ask
 * the update server directly instead of going through the updates module. The manifest probe sends
 * headers built from the same build settings and updates state as the snapshot. Both probes report
 * a failed request in their result instead of throwing.
 */
import { updates } from '@/platform/updates';
import { getApiUrl, getAppEnv } from '@/service/appEnv';
import { getInstalledAppVersion } from '@/service/clientHeaders';
import { embeddedConfig } from '@/service/optionalModule';
import { patientFetch } from '@/service/utils/patientFetch';

import { getOtaDebugInfo, messageOf, type OtaDebugInfo } from '../otaUpdates';

export interface OtaRuntimeSnapshot extends OtaDebugInfo {
  /** As the build wrote it, also when the app knows no such environment. */
  appEnv: string;
  apiBaseUrl: string;
  appVersion: string;
  nativeAppVersion: string | null;
  updatesEnabled: boolean;
  isEmbeddedLaunch: boolean;
  updateId: string | null;
  runtimeVersion: string | null;
  /**
   * Reported by the updates module; defaultOtaChannel comes from the build settings, so the two
   * can differ.
   */
  channel: string | null;
  createdAt: string | null;
}

export interface OtaHealthProbe {
  ok: boolean;
  /** 0 when the request failed. */
  status: number;
}

export interface OtaManifestProbe extends OtaHealthProbe {
  /** The beginning of the reply, or why there was none. */
  preview: string;
}

const PREVIEW_LENGTH = 400;

export function getOtaRuntimeSnapshot(): OtaRuntimeSnapshot {
  const config = embeddedConfig();
  // A value that is no Date becomes null below. For an invalid date toJSON gives null too, where
  // toISOString would throw.
  const createdAt = updates.createdAt();
  return {
    ...getOtaDebugInfo(),
    appEnv: String(config?.extra?.appEnv ?? getAppEnv()),
    apiBaseUrl: getApiUrl(getAppEnv()),
    appVersion: config?.version ?? 'unknown',
    nativeAppVersion: getInstalledAppVersion(),
    updatesEnabled: updates.isEnabled(),
    isEmbeddedLaunch: updates.isEmbeddedLaunch(),
    updateId: updates.updateId() ?? null,
    runtimeVersion: updates.runtimeVersion() ?? null,
    channel: updates.channel() ?? null,
    createdAt: createdAt instanceof Date ? createdAt.toJSON() : null,
  };
}

export function buildOtaManifestRequestHeaders(): Record<string, string> {
  const enabled = updates.isEnabled();
  // Falsy when updates are off or no update id is known, which makes the spread below add no
  // header.
  const updateId = enabled && updates.updateId();
  return {
    'expo-channel-name': getOtaDebugInfo().defaultOtaChannel,
    'expo-protocol-version': '1',
    'expo-platform': 'android',
    'expo-runtime-version': updates.runtimeVersion() || embeddedConfig()?.version || 'unknown',
    ...(enabled && { 'expo-expect-signature': 'true' }),
    ...(updateId && { 'expo-current-update-id': updateId }),
  };
}

/** A browser would look for a relative address on its own server, and find a page there. */
function absolute(address: string) {
  if (!/^https?:\/\//i.test(address)) throw new Error(`Invalid URL: ${address}`);
  return address;
}

export async function probeOtaManifest(): Promise<OtaManifestProbe> {
  try {
    const reply = await patientFetch(absolute(getOtaDebugInfo().manifestUrl), {
      headers: buildOtaManifestRequestHeaders(),
    });
    // An error status is still an answer: a 404 keeps its status and the start of its body. The
    // body is read inside the try, so a failure there gives status 0 as well.
    return { ok: reply.ok, status: reply.status, preview: (await reply.text()).slice(0, PREVIEW_LENGTH) };
  } catch (error) {
    return { ok: false, status: 0, preview: messageOf(error) };
  }
}

export async function probeOtaHealth(): Promise<OtaHealthProbe> {
  try {
    // A base of 'unknown' makes absolute throw, so the result is status 0 and no request goes out.
    const { ok, status } = await patientFetch(absolute(`${getOtaDebugInfo().otaBaseUrl}/hc`));
    return { ok, status };
  } catch {
    return { ok: false, status: 0 };
  }
}
