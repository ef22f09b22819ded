export type AuthRefreshResult = 'skipped' | 'not-needed' | 'refreshed' | 'unauthorized' | 'unavailable';

let inflight: Promise<AuthRefreshResult> | null = null;

/** Holds all calls back until the token refresh has settled. The refresh must never fail. */
export function registerInflightRefresh(refresh: Promise<AuthRefreshResult>): Promise<AuthRefreshResult> {
  inflight = refresh;
  const open = () => {
    if (inflight === refresh) inflight = null;
  };
  refresh.then(open, open);
  return refresh;
}

export const waitForInflightRefresh = (): Promise<unknown> => inflight ?? Promise.resolve();

export const isRefreshInflight = () => inflight !== null;
