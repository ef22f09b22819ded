import { parseJsonRecord, trimmedText } from '@/service/utils/unknownValues';

/** What the service knows of the newest installable app. */
export interface LatestAppVersion {
  newVersion?: string;
  minVersion?: string;
  /** The service's own verdict; see `isApiFlagOn`. */
  hasUpdate?: unknown;
  /** Plain text, or the JSON of one text for each language. */
  description?: string;
}

export interface AppVersionDecision {
  hasUpdate: boolean;
  force: boolean;
}

type Version = string | number | null | undefined;

function versionNumbers(version: Version) {
  const pieces = String(version ?? '')
    .trim()
    .split(/[.+-]/);
  return [0, 1, 2].map((index) => Number.parseInt(pieces[index] ?? '', 10) || 0);
}

/** Negative when `a` is older. Only the first three numbers count. */
export function compareSemver(a: Version, b: Version): number {
  const others = versionNumbers(b);
  const differences = versionNumbers(a).map((number, index) => number - (others[index] ?? 0));
  return differences.find((difference) => difference !== 0) ?? 0;
}

export const isApiFlagOn = (value: unknown) => value === true || value === 1 || value === '1';

/** No rule forces an update, `minVersion` neither. */
export function decideAppVersionUpdate(currentVersion: Version, latest?: LatestAppVersion | null): AppVersionDecision {
  if (!latest?.newVersion) return { hasUpdate: false, force: false };
  const hasUpdate = isApiFlagOn(latest.hasUpdate) || compareSemver(currentVersion, latest.newVersion) < 0;
  return { hasUpdate, force: false };
}

export const DESCRIPTION_LOCALE_KEYS: Partial<Record<string, string[]>> = {
  en: ['en'],
  'zh-Hans': ['zh_CN', 'zh-Hans', 'zh-CN'],
  'zh-Hant': ['zh-TW', 'zh_TW', 'zh-Hant'],
  es: ['es'],
};

/** The text in the person's language, else in English, else in any. */
export function resolveAppVersionDescription(description: string | null | undefined, locale: string): string {
  const text = trimmedText(description);
  const texts = parseJsonRecord(text);
  if (!texts) return text;
  const keys = [...(DESCRIPTION_LOCALE_KEYS[locale] ?? []), 'en', ...Object.keys(texts)];
  return keys.map((key) => trimmedText(texts[key])).find(Boolean) ?? '';
}
