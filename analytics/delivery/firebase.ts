import { type FirebaseModules, loadFirebaseKit } from '@/platform/firebase';
import { getAppEnv } from '@/service/appEnv';
import { embeddedConfig, isPreviewClient } from '@/service/optionalModule';

let modules: FirebaseModules | null = null;
let ready = false;
let starting: Promise<void> | undefined;

export const isFirebaseNativeReady = () => ready;

/** Nothing where Firebase cannot run; a later call tries again. */
export async function loadFirebaseModules(): Promise<FirebaseModules | null> {
  try {
    modules ??= isPreviewClient() ? null : loadFirebaseKit();
    return modules;
  } catch {
    return null;
  }
}

async function start() {
  const loaded = await loadFirebaseModules();
  if (!loaded) return;
  const { app, analytics, crashlytics } = loaded;
  const events = analytics.getAnalytics(app.getApp());
  const crashes = crashlytics.getCrashlytics();
  const app_env = getAppEnv();
  await crashlytics.setCrashlyticsCollectionEnabled(crashes, true);
  await crashlytics.setAttributes(crashes, { app_env, app_version: embeddedConfig()?.version || 'unknown' });
  await analytics.setAnalyticsCollectionEnabled(events, true);
  await analytics.setUserProperty(events, 'app_env', app_env);
  await analytics.logEvent(events, 'app_open', { app_env });
  ready = true;
}

/** Rejects when a step fails, and Firebase stays off. */
export function initFirebaseNative(): Promise<void> {
  if (ready) return Promise.resolve();
  starting ??= start().finally(() => (starting = undefined));
  return starting;
}

async function whenReady(operation: string, run: (modules: FirebaseModules) => unknown) {
  try {
    if (ready && modules) await run(modules);
  } catch (error) {
    console.warn(`[firebase] ${operation} failed`, error);
  }
}

export const logFirebaseScreenView = (screenName: string, screenClass?: string) =>
  whenReady('logScreenView', ({ analytics }) =>
    analytics.logScreenView(analytics.getAnalytics(), {
      screen_name: screenName,
      screen_class: screenClass ?? screenName,
    }),
  );

export const logFirebaseEvent = (name: string, params?: Record<string, unknown>) =>
  whenReady('logEvent', ({ analytics }) => analytics.logEvent(analytics.getAnalytics(), name, params));

export const recordFirebaseError = (error: unknown, message?: string) =>
  whenReady('recordError', ({ crashlytics }) => {
    const crashes = crashlytics.getCrashlytics();
    if (message) crashlytics.log(crashes, message);
    crashlytics.recordError(crashes, error instanceof Error ? error : new Error(String(error)));
  });
