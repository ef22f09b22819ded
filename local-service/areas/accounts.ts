/*
 * Keeps the users and their half-finished sign-ins, and answers the calls for codes, registration,
 * tokens and Google linking. A checked code or a Google token yields an access token in `checked`;
 * registration or linking later exchanges it for the identity behind it. Handlers reach the shared
 * data by calling `accounts()`, and those that need the caller find the user through the request
 * headers.
 */
import type { IncomingHttpHeaders } from 'node:http';

import { data, done, failure, refusal, Refused } from '../replies';
import type { ServiceParts } from '../serviceParts';
import type { StartValue } from '../serviceState';
import { signedInAs } from '../signature';
import { countries } from './countries';

export interface User {
  userId: string;
  nickname: string;
  avatar: string;
  email: string;
  /** Dial code filled up to four digits, then the number. */
  phone: string;
  /** Whether a Google sign-in with this address is linked. */
  google: boolean;
}

/**
 * The one code that is turned down; any other passes.
 */
const WRONG_CODE = '000000';
const CODES_A_MINUTE = 5;
/**
 * The identity type of a phone number. Other types are treated as email addresses, among them the
 * 2 that the Google sign-in uses.
 */
const PHONE = 1;

/** The user whom the start data is about. */
export const startUser = (start: StartValue) =>
  start<User>('user', {
    userId: '42',
    nickname: 'Ann',
    avatar: '',
    email: 'user@example.com',
    phone: '',
    google: true,
  });

/** A second account, which has the Pro mode. */
export const PRO_USER: Readonly<User> = {
  userId: '7',
  nickname: 'Paula',
  avatar: '',
  email: 'pro@example.com',
  phone: '',
  google: false,
};

/**
 * The Pro user is copied, because linking Google changes a user in place and the constant must
 * keep its values. New ids go on from the start user: after 42 comes 43.
 */
export function accountData(start: StartValue) {
  const ann = startUser(start);
  return {
    users: new Map([ann, { ...PRO_USER }].map((user) => [user.userId, user])),
    nextUserId: Number(ann.userId) + 1,
    /** Access tokens of the checked codes and Google sign-ins, with the identity that each stands for. */
    checked: new Map<string, { type: number; identity: string }>(),
    sentCodes: [] as { identity: string; time: number }[],
  };
}

type Accounts = ReturnType<typeof accountData>;

/** The user who makes this call. Without one, the sign-in is over. */
export function callingUser({ users }: Accounts, headers: IncomingHttpHeaders): User {
  // The user is looked up at each call, so a token of an account that has been logged off leads to
  // the 401 below.
  const user = users.get(signedInAs(headers).userId);
  if (!user) throw new Refused(failure(401, 'Please sign in again'));
  return user;
}

/**
 * An empty identity finds nobody; otherwise it would match the first user without a phone or an
 * address. Addresses are compared in lower case, the form in which `addUser` stores them, and
 * phones exactly.
 */
const findUser = ({ users }: Accounts, identity: string) =>
  [...users.values()].find(({ email, phone }) => identity && (phone === identity || email === identity.toLowerCase()));

function addUser(accounts: Accounts, { type, identity }: { type: number; identity: string }): User {
  const userId = String(accounts.nextUserId++);
  const email = type === PHONE ? '' : identity.toLowerCase();
  const phone = type === PHONE ? identity : '';
  const user: User = { userId, nickname: `User ${userId}`, avatar: '', email, phone, google: false };
  accounts.users.set(userId, user);
  return user;
}

/**
 * Entries are not removed from `checked`, so its size gives a fresh number: the first token is
 * `access-1`, the next `access-2`.
 */
function giveAccess({ checked }: Accounts, type: number, identity: string) {
  const accessToken = `access-${checked.size + 1}`;
  checked.set(accessToken, { type, identity });
  return accessToken;
}

const session = ({ userId }: User) => data({ token: `token-${userId}`, userId });

/** The address in a Google ID token; the stand-in does not check who issued it. */
function googleEmail(idToken: unknown): string | undefined {
  // The claims are the second of the parts divided by dots, as base64url JSON. A missing part,
  // broken JSON or an `email` that is no text all end as undefined.
  try {
    const claims: unknown = JSON.parse(Buffer.from(String(idToken).split('.')[1] ?? '', 'base64url').toString());
    const email = (claims as { email?: unknown } | null)?.email;
    return typeof email === 'string' ? email : undefined;
  } catch {
    return undefined;
  }
}

/** Verification codes, sign-in, registration and the token. */
export function accounts({ routes, state }: ServiceParts) {
  const accounts = state.part(accountData);

  routes.signed('GET /geolocation/api/countries', ({ query }) => data(countries(query.get('language') ?? '')));

  routes.signed('GET /verification/api/captcha/app/security/anonymous/doRisk', () => data(false));

  routes.signed('POST /verification/api/captcha/app/security/anonymous', ({ body }) => {
    const { sentCodes } = accounts();
    const identity = String(body.identity);
    // Counts what went to this identity in the last 60 seconds. With five there the sixth is
    // refused, and since a refused try is not added, it does not lengthen the wait.
    const recent = sentCodes.filter((sent) => sent.identity === identity && sent.time > Date.now() - 60_000);
    if (recent.length >= CODES_A_MINUTE) return refusal(1010002, 'Too many codes were sent');
    sentCodes.push({ identity, time: Date.now() });
    return done();
  });

  routes.signed('PATCH /verification/api/captcha', ({ body }) => {
    if (body.captcha === WRONG_CODE) return refusal(1010005, 'Wrong verification code');
    // The type is stored with the identity, because registration sends only the token and must
    // know whether to fill in phone or email.
    return data({ accessToken: giveAccess(accounts(), Number(body.type), String(body.identity)) });
  });

  routes.signed('GET /account/api/users/accounts', ({ query }) =>
    data({ existent: findUser(accounts(), query.get('identity') ?? '') !== undefined }),
  );

  routes.signed('POST /account/api/users/accounts', ({ body }) => {
    const checked = accounts().checked.get(String(body.accessToken));
    if (!checked) return refusal(1010005, 'The verification has expired');
    // An identity that already has an account is signed in to it, so repeating the call makes no
    // second user.
    return session(findUser(accounts(), checked.identity) ?? addUser(accounts(), checked));
  });

  routes.signed('POST /account/api/token', ({ body }) => {
    const user = findUser(accounts(), String(body.identity));
    return user ? session(user) : refusal(404, 'There is no such account');
  });

  routes.signed('PUT /account/api/token', ({ headers }) => {
    const { userId } = callingUser(accounts(), headers);
    // The third part of the token counts the renewals. `token-42` has none and counts as 1, so the
    // reply is `token-42-2`, and renewing that gives `token-42-3`.
    const renewals = Number(signedInAs(headers).token.split('-')[2] ?? 1);
    return data({ token: `token-${userId}-${renewals + 1}`, userId });
  });

  // No list of sessions is kept here, so there is nothing to remove.
  routes.signed('DELETE /account/api/token', () => done());

  routes.signed('POST /verification/api/oauth/google/token', ({ body }) => {
    const email = googleEmail(body.thirdToken);
    if (!email) return refusal(400, 'Google does not know this token');
    const user = findUser(accounts(), email);
    // An unknown address may register, and a linked one signs in. An account with this address but
    // no Google link, such as the Pro user's, must first confirm through the bind call.
    const nextAction = !user ? 'REGIST_SUCCESS' : user.google ? 'LOGIN_SUCCESS' : 'NEED_LINK_CONFIRM';
    return data({ nextAction, accessToken: giveAccess(accounts(), 2, email), email });
  });

  routes.signed('POST /verification/api/oauth/google/bind', ({ body }) => {
    const checked = accounts().checked.get(String(body.bindToken));
    // An unknown token and an identity without an account get the same refusal. The token is the
    // `accessToken` given out by the call above.
    const user = checked && findUser(accounts(), checked.identity);
    if (!user) return refusal(1010005, 'The verification has expired');
    user.google = true;
    return done();
  });

  routes.signed('POST /_api/users/accounts/logoff', ({ body, headers }) => {
    // The caller is established before the code is looked at, so an ended sign-in gives 401 even
    // with a wrong code.
    const { userId } = callingUser(accounts(), headers);
    if (body.captcha === WRONG_CODE) return refusal(1010005, 'Wrong verification code');
    accounts().users.delete(userId);
    return done();
  });
}
