/*
 * Carries the linking of a broker from request to decision. The app's call stores a pending
 * authorisation and returns the address of a page; its buttons post the decision to an open route,
 * which settles the status and on success changes the holder. The app reads the outcome under the
 * same id. The map of authorisations is where the signed and the open routes meet.
 */
import { failure, Refused } from '../../replies';
import type { ServiceParts } from '../../serviceParts';
import { htmlPage } from '../webPages';
import { accountsAt, addAccount, BROKER_NAMES, callingHolder, type Holder } from './brokerData';

/**
 * Holds the holder itself, because the page's calls carry no sign-in from which to find it.
 */
interface Authorisation {
  holder: Holder;
  broker: string;
  reauth: boolean;
  chatId?: string;
  status: string;
}

const authorisationData = () => new Map<string, Authorisation>();

/**
 * A renewal only makes the broker's accounts active again. A new link adds `broker:1`, makes it
 * the default and, if the request named a chat, switches that chat to it.
 */
function allow({ holder, broker, reauth, chatId }: Authorisation) {
  for (const account of accountsAt(holder, broker)) account.status = 'active';
  if (reauth) return;
  const accountId = `${broker}:1`;
  addAccount(holder, accountId);
  holder.defaultId = accountId;
  if (chatId) holder.chatAccounts.set(chatId, accountId);
}

/**
 * Accounts are listed only after success. A renewal switches no chat, even if one was named.
 */
const recordOf = ({ holder, broker, reauth, chatId, status }: Authorisation) => ({
  status,
  accounts: status === 'success' ? accountsAt(holder, broker) : [],
  default_account_id: holder.defaultId,
  chat_switched: status === 'success' && !reauth && chatId !== undefined,
});

/**
 * The script adds the status to the page's own address, so `auth_id` travels along to the POST.
 */
const permissionPage = (name?: string) =>
  htmlPage(
    `Connect ${name} to Velta`,
    `<p>This page stands in for the permission page of ${name}. Velta asks to read your holdings.</p>
<p><button onclick="decide('success')">Allow</button> <button onclick="decide('denied')">Decline</button></p>
<script>
async function decide(status) {
  await fetch(location.href + '&status=' + status, { method: 'POST' });
  document.body.textContent = 'You can return to Velta now.';
  window.close();
}
</script>`,
  );

/** Linking an outside broker: the calls of the app, and the broker's own page. */
export function brokerLinks({ routes, state }: ServiceParts) {
  const holderOf = callingHolder(state);
  const authorisations = state.part(authorisationData);

  // A missing id is looked up as empty text, which no key equals, and ends in the same 404 as an
  // unknown one.
  function find(authId?: string | null) {
    const found = authorisations().get(authId ?? '');
    if (!found) throw new Refused(failure(404, `There is no authorisation ${authId}`, 'AUTH_NOT_FOUND'));
    return found;
  }

  routes.signed('POST /velta/accounts/auth', (call) => {
    const holder = holderOf(call);
    const { broker_id, chat_id } = call.body;
    const broker = String(broker_id);
    const reauth = call.body.reauth === true;
    // Only own keys count, so an inherited name such as `toString` is no broker. A missing id
    // becomes the text "undefined" and fails here too.
    if (!Object.hasOwn(BROKER_NAMES, broker)) return failure(400, 'There is no such broker', 'BROKER_NOT_SUPPORTED');
    if (!reauth && accountsAt(holder, broker).length > 0) return failure(409, 'Linked already', 'BROKER_ALREADY_BOUND');
    // Finished authorisations stay in the map, so its size gives an unused number.
    const auth_id = `auth-${authorisations().size + 1}`;
    const chatId = typeof chat_id === 'string' ? chat_id : undefined;
    authorisations().set(auth_id, { holder, broker, reauth, chatId, status: 'pending' });
    return { body: { auth_id, authorize_url: `http://${call.headers.host}/_local/broker-auth?auth_id=${auth_id}` } };
  });

  routes.signed('GET /velta/accounts/auth/:authId', ({ params }) => ({ body: recordOf(find(params.authId)) }));

  routes.signed('POST /velta/accounts/auth/:authId/abandon', ({ params }) => {
    const authorisation = find(params.authId);
    // A decision already made stands: abandoning after success still returns the success record.
    if (authorisation.status === 'pending') authorisation.status = 'abandoned';
    return { body: recordOf(authorisation) };
  });

  routes.open('GET /_local/broker-auth', ({ query }) =>
    permissionPage(BROKER_NAMES[find(query.get('auth_id')).broker]),
  );

  routes.open('POST /_local/broker-auth', ({ query }) => {
    const authorisation = find(query.get('auth_id'));
    // Only the first decision counts. A click after the app has abandoned the attempt gets 409 and
    // links nothing.
    if (authorisation.status !== 'pending') return failure(409, 'This authorisation is over');
    // A missing status is stored as "error", which ends the authorisation without a link.
    authorisation.status = query.get('status') ?? 'error';
    if (authorisation.status === 'success') allow(authorisation);
    return { body: {} };
  });
}
