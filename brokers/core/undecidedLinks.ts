import { VeltaBrokerApi } from '@/service/api/VeltaBrokerApi';
import { getAppEnv } from '@/service/appEnv';
import request from '@/service/request';
import type { ApiCall } from '@/service/requestTypes';
import { recordsOf, textOf } from '@/service/utils/unknownValues';
import { signedInUserId } from '@/session/authStore';
import { type EndedSession, registerFarewell } from '@/session/endedSessions';

import { brokerErrorCode } from './service';
import { readJson, writeJsonAsync } from './storage';

const KEY = 'velta_broker_undecided_links';

/** A broker's page that still waits for a decision. It stays open in the browser when the app ends. */
interface UndecidedLink {
  userId: string;
  authId: string;
}

async function readLinks(): Promise<UndecidedLink[]> {
  const { links } = await readJson(KEY, { links: [] });
  return recordsOf(links).map(({ userId, authId }) => ({ userId: textOf(userId), authId: textOf(authId) }));
}

let lastChange: Promise<unknown> = Promise.resolve();

/** One after the other: each builds on what the one before has stored. */
function change(next: (links: UndecidedLink[]) => UndecidedLink[]) {
  lastChange = lastChange.then(async () => writeJsonAsync(KEY, { links: next(await readLinks()) }));
}

export function noteUndecidedLink(authId: string) {
  const userId = signedInUserId();
  change((links) => [...links, { userId, authId }]);
}

export const forgetUndecidedLink = (authId: string) =>
  change((links) => links.filter((link) => link.authId !== authId));

async function abandonLinks(session: EndedSession) {
  await lastChange;
  const own = (await readLinks()).filter(({ userId }) => userId === session.userId);
  const api = new VeltaBrokerApi(getAppEnv(), <Reply>(call: ApiCall) =>
    request<Reply>({ ...call, session, skipErrorToast: true, skipAuthRecovery: true }),
  );
  await Promise.all(
    own.map(async ({ authId }) => {
      await api.abandonAuth(authId).catch((error: unknown) => {
        if (!brokerErrorCode(error)) throw error;
      });
      forgetUndecidedLink(authId);
    }),
  );
}

// The next person could agree on the page in the name of who has left.
registerFarewell(abandonLinks);
