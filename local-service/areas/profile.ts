import { data, done, failure, Refused } from '../replies';
import type { Call } from '../router';
import type { ServiceParts } from '../serviceParts';
import { accountData, callingUser, type User } from './accounts';

const profileOf = ({ userId, nickname, avatar }: User) => ({ userId, nickname, avatar });

/** Nobody reads another user's data; a call that tries mixes two sign-ins up. */
export function refuseOthers(user: User, userId: unknown) {
  if (userId === user.userId) return;
  throw new Refused(failure(403, `User ${user.userId} asks for the data of user ${userId}`));
}

export function profile({ routes, state }: ServiceParts) {
  const accounts = state.part(accountData);
  const caller = ({ headers }: Call) => callingUser(accounts(), headers);

  routes.signed('GET /profile/api/users/profile', (call) => data(profileOf(caller(call))));

  routes.signed('PUT /profile/api/users/profile', (call) => {
    const user = caller(call);
    const { nickname = user.nickname, avatar = user.avatar } = call.body;
    Object.assign(user, { nickname, avatar });
    return data(profileOf(user));
  });

  routes.signed('GET /account/api/users/accounts/:userId/identities', (call) => {
    const user = caller(call);
    refuseOthers(user, call.params.userId);
    return data({ email: user.email, phone: user.phone });
  });

  // The language header is the message; the call record keeps it.
  routes.signed('PUT /account/api/users/accounts/language', () => done());
}
