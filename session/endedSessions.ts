import { parseJson, recordsOf, textOf } from '@/service/utils/unknownValues';

import { getAuthCredentials } from './credentials';
import { logoutQuietly } from './signInService';
import { deleteSecureItem, readSecureItem, writeSecureItem } from './storage/secureItems';

/** Sessions that people have ended on this device, and of whose end the service does not know yet. */
const ITEM = 'velta_native_ended_sessions';

export interface EndedSession {
  userId: string;
  token: string;
}

const readEndedSessions = async (): Promise<EndedSession[]> =>
  recordsOf(parseJson((await readSecureItem(ITEM).catch(() => null)) ?? '')).flatMap((row) => {
    const session = { userId: textOf(row.userId), token: textOf(row.token) };
    return session.userId && session.token ? [session] : [];
  });

let lastChange: Promise<unknown> = Promise.resolve();

/** One after the other: each builds on what the one before has stored. */
function change(next: (sessions: EndedSession[]) => EndedSession[]) {
  const done = lastChange.then(async () => {
    const before = await readEndedSessions();
    const after = next(before);
    if (after.length > 0) await writeSecureItem(ITEM, JSON.stringify(after));
    else if (before.length > 0) await deleteSecureItem(ITEM);
  });
  lastChange = done.catch((error: unknown) => console.warn('[signOut] ended session not kept', error));
  return lastChange;
}

const without = (sessions: EndedSession[], { userId }: Pick<EndedSession, 'userId'>) =>
  sessions.filter((session) => session.userId !== userId);

/** Before anything else of a sign-out: an app that is closed meanwhile finishes it at its next start. */
export const noteEndedSession = (session: EndedSession) => change((before) => [...without(before, session), session]);

/** Who signs in again takes the end back. */
export const forgetEndedSession = (userId: string) => change((before) => without(before, { userId }));

export const hasEndedSession = async (userId: string) =>
  (await readEndedSessions()).some((session) => session.userId === userId);

type Farewell = (session: EndedSession) => Promise<unknown>;
const farewells = new Set<Farewell>();

/** For what the service must hear from a person who signs out, while their session still counts. */
export function registerFarewell(farewell: Farewell) {
  farewells.add(farewell);
}

/** Tells the service, and forgets the session when it has answered. Never fails. */
export async function reportEndedSession(session: EndedSession) {
  await Promise.allSettled([...farewells].map((farewell) => farewell(session)));
  if (await logoutQuietly(session)) await forgetEndedSession(session.userId);
}

/** When the service can be reached again. One that is still signed in is on its way out. */
export async function repeatEndedSessions() {
  const { userId } = getAuthCredentials();
  await Promise.all(without(await readEndedSessions(), { userId: userId ?? '' }).map(reportEndedSession));
}
