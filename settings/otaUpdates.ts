import { updates } from '@/platform/updates';
import { isProductionApp } from '@/service/appEnv';
import { buildSetting } from '@/service/buildSettings';

export interface OtaDebugInfo {
  otaBaseUrl: string;
  /** The channel that this code was built for. */
  defaultOtaChannel: string;
  manifestUrl: string;
}

export type OtaCheckResult =
  | { kind: 'disabled'; message: string }
  | { kind: 'upToDate' }
  | { kind: 'available' }
  | { kind: 'error'; message: string };

export const isOtaDebugEnabled = () => !isProductionApp();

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

const NO_CHECK =
  'expo-updates 未启用：当前是本地开发构建。请用 npx expo run:android --variant release 安装 Release 包。';
const NO_DOWNLOAD = 'expo-updates 未启用：请安装 staging 环境的 Release 包后重试。';
const SIGNING_HINT = '更新服务器需要在 keys 目录挂载与 App 内证书配对的签名私钥，或请运维检查签名私钥。';
const STATUS_HINT =
  '可用本调试页的「探测服务器」按钮查看 manifest 的真实 HTTP 状态（探测会带上 expo-expect-signature 请求头）。';

export const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error));

/** The failure's message, with a hint for the developer where its usual cause is known. */
export function formatOtaClientError(error: unknown): string {
  const message = messageOf(error);
  if (/signing content|expo-(expect-)?signature/i.test(message)) return `${message}\n\n${SIGNING_HINT}`;
  return /400|500/.test(message) ? `${message}\n\n${STATUS_HINT}` : message;
}

async function runStep(whenDisabled: OtaCheckResult, findsUpdate: () => Promise<boolean>): Promise<OtaCheckResult> {
  try {
    if (!updates.isEnabled()) return whenDisabled;
    return { kind: (await findsUpdate()) ? 'available' : 'upToDate' };
  } catch (error) {
    return { kind: 'error', message: formatOtaClientError(error) };
  }
}

export const checkForOtaUpdate = () =>
  runStep({ kind: 'disabled', message: NO_CHECK }, async () => (await updates.check()).isAvailable);

export const fetchOtaUpdate = () =>
  runStep({ kind: 'disabled', message: NO_DOWNLOAD }, async () => (await updates.download()).isNew);

/** Checks and downloads at the person's wish. Here a roll-back to the code inside the package is an update too. */
export const prepareManualOtaUpdate = () =>
  runStep({ kind: 'upToDate' }, async () => {
    const { isAvailable, isRollBackToEmbedded } = await updates.check();
    if (!isAvailable && !isRollBackToEmbedded) return false;
    await updates.download();
    return true;
  });

/** Restarts into the newest downloaded code. Rejects when that fails. */
export const reloadFromOta = async () => updates.restart();
