import { getAuthCredentials } from '@/session/credentials';

export type AuthRefreshResult = 'skipped' | 'not-needed' | 'refreshed' | 'unauthorized' | 'unavailable';

interface InflightRefresh {
  result: Promise<AuthRefreshResult>;
  /** The one that is renewed. */
  token: string | null;
}

let inflight: InflightRefresh | null = null;

/** Holds the calls with this token back until its refresh has settled. The refresh must never fail. */
export function registerInflightRefresh(result: Promise<AuthRefreshResult>): Promise<AuthRefreshResult> {
  const refresh = { result, token: getAuthCredentials().token };
  inflight = refresh;
  const open = () => {
    if (inflight === refresh) inflight = null;
  };
  result.then(open, open);
  return result;
}

/** Whoever comes after a sign-out does not wait for the token of the one who has left. */
export function waitForInflightRefresh(token = getAuthCredentials().token): Promise<unknown> {
  return inflight && (!inflight.token || inflight.token === token) ? inflight.result : Promise.resolve();
}

export const isRefreshInflight = () => inflight !== null;
