import { updates } from '@/platform/updates';
import { buildSetting } from '@/service/buildSettings';

export interface OtaDebugInfo {
  otaBaseUrl: string;
  /** The channel that this code was built for. */
  defaultOtaChannel: string;
  manifestUrl: string;
}

export function getOtaDebugInfo(): OtaDebugInfo {
  const otaBaseUrl = buildSetting('otaBaseUrl') || 'unknown';
  const defaultOtaChannel = buildSetting('defaultOtaChannel') || 'unknown';
  return { otaBaseUrl, defaultOtaChannel, manifestUrl: `${otaBaseUrl}/manifest` };
}

let fetching = false;

/** Downloads a newer version for the next start. True only when there was one; never fails, never restarts the app. */
export async function runSilentOtaFetch(): Promise<boolean> {
  if (fetching) return false;
  fetching = true;
  try {
    if (!updates.isEnabled()) return false;
    const { isAvailable } = await updates.check();
    return isAvailable && (await updates.download()).isNew;
  } catch {
    return false;
  } finally {
    fetching = false;
  }
}
