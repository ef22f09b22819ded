import { done, failure } from '../replies';
import type { Call } from '../router';
import type { ServiceParts } from '../serviceParts';
import { accountData, callingUser } from './accounts';

const take = ({ body: { token, channelType } }: Call) =>
  typeof token === 'string' && token && channelType === 1
    ? done()
    : failure(400, 'A report needs a token and channelType 1');

/** Devices report where pushes reach them. None is sent from here; the call record keeps the reports. */
export function pushTokens({ routes, state }: ServiceParts) {
  const accounts = state.part(accountData);

  routes.signed('POST /push/api/tokens', take);

  routes.signed('POST /push/api/users/tokens', (call) => {
    callingUser(accounts(), call.headers);
    return take(call);
  });
}
