/*
 * Keeps one brokerage link per user and lets signed routes report it, switch it between live and
 * paper, and revoke it. Linking takes two calls: the status route hands out a request token and
 * remembers that user's link, then the open route, which looks at no user, marks the remembered
 * link as linked. This works because handlers share and change the same link objects.
 */
import { data, done, failure, refusal } from '../../replies';
import type { Call } from '../../router';
import type { ServiceParts } from '../../serviceParts';
import type { StartValue } from '../../serviceState';
import { accountData, callingUser, PRO_USER, startUser, type User } from '../accounts';

export interface QuintaraLink {
  linked: boolean;
  /** The linked account trades with real money. */
  live: boolean;
  hasPaperAccounts: boolean;
}

/** Its signs show whether an address survives the way into the web view. */
const REQUEST_TOKEN = 'a+b/c%==';
/**
 * A template to spread into a new object each time; used directly, one user's change would show up
 * for others.
 */
const NOT_LINKED: QuintaraLink = { linked: false, live: true, hasPaperAccounts: false };

export const quintaraLinkData = (start: StartValue) => ({
  ofUsers: new Map([
    [startUser(start).userId, start<QuintaraLink>('quintara', { ...NOT_LINKED })],
    [PRO_USER.userId, { ...NOT_LINKED, hasPaperAccounts: true }],
  ]),
  /** The link of the user who got the request token last. */
  requested: undefined as QuintaraLink | undefined,
});

/** The user's link, to be read or changed in place. */
export function quintaraLinkOf({ ofUsers }: ReturnType<typeof quintaraLinkData>, userId: string): QuintaraLink {
  // A default made here is stored at once, so that a later change to the returned object is kept.
  const link = ofUsers.get(userId) ?? { ...NOT_LINKED };
  ofUsers.set(userId, link);
  return link;
}

/**
 * The flag for live trading counts only while linked. An unlinked user with paper accounts has
 * live: true, yet gets authorized: false and mode 'paper'.
 */
const statusOf = ({ linked, live, hasPaperAccounts }: QuintaraLink) => ({
  authorized: linked,
  ...(linked && { live, master_account_id: '880001' }),
  ...(hasPaperAccounts && { mode: linked && live ? 'live' : 'paper', paperMasterAccountId: '990001' }),
});

const profileOf = ({ nickname }: User) => ({ nickname, avatar: '', introduction: 'Long-term investor' });

/** The link to an account at Quintara. */
export function quintaraLink({ routes, state }: ServiceParts) {
  const accounts = state.part(accountData);
  const links = state.part(quintaraLinkData);

  function caller({ headers }: Call) {
    const user = callingUser(accounts(), headers);
    return { user, link: quintaraLinkOf(links(), user.userId) };
  }

  routes.signed('GET /bot/api/velta-auth/status', (call) => {
    const { user, link } = caller(call);
    const givesToken = !link.linked || call.query.get('reauth') === '1';
    // This stores the object itself, not a copy, so the open route can change the user's link
    // through it. A token request by another user replaces it.
    if (givesToken) links().requested = link;
    return data({
      ...statusOf(link),
      ...(givesToken && { auth_request_token: REQUEST_TOKEN }),
      ...(link.linked && call.query.get('with_profile') === '1' && { profile: profileOf(user) }),
    });
  });

  routes.signed('POST /bot/api/velta-auth/switch-live', (call) => {
    const { link } = caller(call);
    if (!link.linked) return refusal(1600002, 'No account is linked');
    // Anything but a literal true, a missing value included, switches to paper.
    link.live = call.body.live === true;
    return data(statusOf(link));
  });

  routes.signed('POST /bot/api/velta-auth/revoke', (call) => {
    caller(call).link.linked = false;
    return done();
  });

  // What "Allow" on the brokerage's page does.
  routes.open('POST /_local/quintara-allow', ({ query }) => {
    const { requested } = links();
    // The token has to be escaped in the address: a bare plus sign is read from a query as a
    // space, and the comparison then fails.
    if (!requested || query.get('auth_request_token') !== REQUEST_TOKEN) return failure(400, 'unknown request token');
    Object.assign(requested, { linked: true, live: true });
    return done();
  });
}
