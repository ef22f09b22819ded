import type { BuildSettingName, BuildSettings } from '@/app.config';
import { pageOrigin } from '@/platform/pageOrigin';

import { embeddedConfig } from './optionalModule';

const embedded = () => (embeddedConfig()?.extra ?? {}) as Partial<BuildSettings>;

/** Where the local service answers, or nothing in a build for the real one. The browser build is served by it. */
export function localServiceOrigin(): string | undefined {
  const address = embedded().localService;
  return address ? (pageOrigin() ?? address) : undefined;
}

/** The local service plays the outside hosts too, under names of their own. */
const LOCAL_SETTINGS: Partial<Record<BuildSettingName, (origin: URL) => string>> = {
  websiteUrl: ({ port }) => `https://site.localhost:${port}`,
  avatarCdnUrl: ({ origin }) => `${origin}/files`,
  skillIconOrigin: ({ origin }) => origin,
  brokerLogoCdn: ({ origin }) => `${origin}/rurivud/brokers`,
  quintaraUrl: ({ port }) => `https://broker.localhost:${port}`,
  quintaraSsoUrl: ({ port }) => `https://broker.localhost:${port}`,
  proArtifactOrigin: ({ origin }) => origin,
  cmsUrl: ({ origin }) => `${origin}/cms`,
  cmsActivityToken: () => 'local',
  quintaraLogoUrl: ({ origin }) => `${origin}/images/quintara.png`,
  logoPlaceholderUrl: ({ origin }) => `${origin}/logos/placeholder.svg`,
  aiPortfolioPageUrl: ({ port }) => `https://site.localhost:${port}/ai-portfolio`,
  captchaScriptUrl: ({ origin }) => `${origin}/captcha.js`,
  captchaLogoUrl: ({ origin }) => `${origin}/images/velta.png`,
  captchaPrefix: () => 'local',
  captchaSceneId: () => 'local',
  analyticsUrl: ({ origin }) => `${origin}/sa?project=default`,
  googleWebClientId: () => 'local.apps.googleusercontent.com',
  apkUrl: ({ origin }) => `${origin}/download`,
  otaBaseUrl: ({ origin }) => `${origin}/ota`,
};

/** A setting that the build carries; the empty text when it has none. */
export function buildSetting(name: BuildSettingName): string {
  const origin = localServiceOrigin();
  const local = origin && LOCAL_SETTINGS[name.replace(/Test$/, '') as BuildSettingName];
  return local ? local(new URL(origin)) : (embedded()[name] ?? '');
}
