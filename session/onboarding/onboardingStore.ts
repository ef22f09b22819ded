import AsyncStorage from '@react-native-async-storage/async-storage';
import { create } from 'zustand';

import { getAppEnv } from '@/service/appEnv';

import { createOnboardingProgress, isOnboardingProgress, type OnboardingProgress } from './onboardingModel';

interface OnboardingState {
  /** Whose record the store holds or loads. It outlives a sign-out: compare it with the signed-in user. */
  userId: string | null;
  ready: boolean;
  /** Null when the user has no record on this device. */
  progress: OnboardingProgress | null;
  error: boolean;
}

export const useOnboardingStore = create<OnboardingState>()(() => ({
  userId: null,
  ready: false,
  progress: null,
  error: false,
}));

const storageKey = (userId: string) => `velta:onboarding:v1:${getAppEnv()}:${userId}`;

const write = (userId: string, progress: OnboardingProgress) =>
  AsyncStorage.setItem(storageKey(userId), JSON.stringify(progress));

/** Sets fields only while the store still belongs to this user. */
function setFor(userId: string, fields: Partial<OnboardingState>) {
  if (useOnboardingStore.getState().userId === userId) useOnboardingStore.setState(fields);
}

/** Saves are written one after the other, in the order of their calls. */
let lastWrite: Promise<unknown> = Promise.resolve();
let loading: { userId: string; done: Promise<void> } | null = null;
let unreadable: { key: string; text: string } | null = null;

function parseRecord(text: string): OnboardingProgress | null {
  const record: unknown = JSON.parse(text);
  if (record !== null && !isOnboardingProgress(record)) throw new Error('Invalid onboarding state');
  return record;
}

async function readRecord(userId: string): Promise<OnboardingProgress | null> {
  await lastWrite.catch(() => undefined);
  const key = storageKey(userId);
  const text = await AsyncStorage.getItem(key);
  if (!text) return null;
  try {
    return parseRecord(text);
  } catch (error) {
    // The same text again: no retry will ever read it, and the whole app waits behind this record.
    if (unreadable?.key === key && unreadable.text === text) {
      await AsyncStorage.removeItem(key);
      unreadable = null;
      return null;
    }
    unreadable = { key, text };
    throw error;
  }
}

/** Makes the store hold this user's record. Never rejects; a failure shows as `error`. */
export function loadOnboarding(userId: string): Promise<void> {
  const state = useOnboardingStore.getState();
  if (state.userId === userId && state.ready) return Promise.resolve();
  if (loading?.userId === userId) return loading.done;
  useOnboardingStore.setState({ userId, ready: false, progress: null, error: false });
  const finish = (fields: Partial<OnboardingState>) => {
    // A questionnaire that was begun meanwhile is newer than what was read.
    if (!useOnboardingStore.getState().ready) setFor(userId, fields);
  };
  const done = readRecord(userId)
    .then(
      (progress) => finish({ progress, ready: true }),
      () => finish({ error: true }),
    )
    .finally(() => {
      if (loading?.done === done) loading = null;
    });
  loading = { userId, done };
  return done;
}

/** Starts the questionnaire for a new user, in place of any record there was. */
export async function beginOnboarding(userId: string): Promise<void> {
  const progress = createOnboardingProgress();
  await write(userId, progress);
  useOnboardingStore.setState({ userId, ready: true, error: false, progress });
}

/** Shows the change at once, except that nobody counts as finished before that is stored. */
export function saveOnboarding(userId: string, patch: Partial<OnboardingProgress>): Promise<void> {
  const { userId: owner, progress: before } = useOnboardingStore.getState();
  if (owner !== userId || !before) return Promise.reject(new Error('Onboarding account changed'));
  const progress = { ...before, ...patch };
  if (!patch.completed) useOnboardingStore.setState({ progress });
  const done = lastWrite
    .catch(() => undefined)
    .then(() => write(userId, progress))
    .then(
      () => {
        if (patch.completed) setFor(userId, { progress });
      },
      (error: unknown) => {
        // A later save builds on this one; only when there is none does the old record come back.
        if (useOnboardingStore.getState().progress === progress) setFor(userId, { progress: before });
        throw error;
      },
    );
  lastWrite = done;
  return done;
}

/** For a deleted account. Saves of screens that are still open are refused from now on. */
export function removeOnboarding(userId: string): Promise<void> {
  setFor(userId, { progress: null });
  const done = lastWrite.catch(() => undefined).then(() => AsyncStorage.removeItem(storageKey(userId)));
  lastWrite = done;
  return done;
}

/** The question service holds the user's answers already, from another device or an earlier installation. */
export async function markOnboardingCompletedFromServer(userId: string): Promise<void> {
  const { userId: owner, ready, progress } = useOnboardingStore.getState();
  if (owner !== userId || !ready || !progress) await beginOnboarding(userId);
  await saveOnboarding(userId, { completed: true, promptConsumed: true });
}
