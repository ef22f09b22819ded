import { nativeBuildVersion } from 'expo-application';

import { crashClient as Sentry } from '@/platform/crashClient';
import { updates } from '@/platform/updates';
import { type AppEnv, getAppEnv } from '@/service/appEnv';
import { buildSetting } from '@/service/buildSettings';
import { embeddedConfig, isPreviewClient } from '@/service/optionalModule';
import { withoutQueryValues } from '@/service/withoutQueryValues';

import { bindCrashReportUser } from './crashReportUser';
import { SENSORS_CLIENT } from './sensorsClient';

export { setSentryUser } from './crashReportUser';
export { Sentry };

/** The root layout registers its navigation container here. */
export const navigationIntegration = Sentry.reactNavigationIntegration({
  enableTimeToInitialDisplay: !isPreviewClient(),
});

const TRACES_SAMPLE_RATE: Record<AppEnv, number> = { production: 0.2, staging: 0.5, development: 1 };

let initialised = false;

function releaseName() {
  const { slug = 'rizuvad', version = '1.0.0' } = embeddedConfig() ?? {};
  return `${slug}@${version}${nativeBuildVersion ? `+${nativeBuildVersion}` : ''}`;
}

interface UpdateManifest {
  metadata?: { updateGroup?: unknown };
  extra?: { expoClient?: { owner?: string; slug?: string } };
}

/** Tells which code runs: the installed one, or an update that came over the air. */
function tagRunningUpdate() {
  if (!updates.isEnabled()) return;
  const isEmbedded = updates.isEmbeddedLaunch();
  Sentry.setTag('expo-update-id', updates.updateId() ?? 'unknown');
  Sentry.setTag('expo-is-embedded-update', String(isEmbedded));
  const { metadata, extra } = (updates.manifest() ?? {}) as UpdateManifest;
  const group = metadata?.updateGroup;
  if (typeof group === 'string') {
    const { owner = 'quintara', slug = 'rizuvad' } = extra?.expoClient ?? {};
    const page = `/accounts/${owner}/projects/${slug}/updates/${group}`;
    Sentry.setTag('expo-update-group-id', group);
    Sentry.setTag('expo-update-debug-url', new URL(page, buildSetting('otaBaseUrl')).href);
  } else if (isEmbedded) {
    Sentry.setTag('expo-update-debug-url', 'not applicable for embedded updates');
  }
}

/** Starts crash reporting once. A build without an address for it has none. */
export function initSentry() {
  const dsn = buildSetting('crashReportUrl');
  if (initialised || !dsn) return;
  const environment = getAppEnv();
  const enabled = environment !== 'development';
  Sentry.init({
    dsn: enabled ? dsn : undefined,
    enabled,
    debug: false,
    environment,
    release: releaseName(),
    tracesSampleRate: TRACES_SAMPLE_RATE[environment],
    enableAutoSessionTracking: true,
    integrations: [navigationIntegration],
    // The reporter notes every call, route and console line by itself.
    beforeBreadcrumb: withoutQueryValues,
    beforeSend: withoutQueryValues,
    beforeSendTransaction: withoutQueryValues,
  });
  Sentry.setTag('client', SENSORS_CLIENT);
  Sentry.setTag('release_channel', buildSetting('defaultOtaChannel') || 'unknown');
  try {
    tagRunningUpdate();
  } catch {
    // A report without these tags is still worth having.
  }
  bindCrashReportUser(Sentry.setUser);
  initialised = true;
}
