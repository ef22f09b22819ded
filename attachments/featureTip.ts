import { isRecord, parseJsonRecord } from '@/service/utils/unknownValues';

export const ATTACH_FEATURE_TIP_SETTING_KEY = 'velta.attach.featureTip.dismissed';
export const ATTACH_FEATURE_TIP_DISMISSED_VALUE = 'true';

export const isAttachFeatureTipDismissedValue = (value: unknown) => value === true || value === 'true' || value === '1';

type MaybeLater<Value> = Value | Promise<Value>;

/** The device's key-value storage; it may answer at once or later. */
interface FeatureTipStorage {
  getItem: (key: string) => MaybeLater<string | null>;
  setItem: (key: string, value: string) => MaybeLater<void>;
  removeItem: (key: string) => MaybeLater<void>;
}

/** The dismissal that the person's account keeps. */
export interface FeatureTipRemote {
  /** Null when the service could not tell. */
  getDismissed: (userId: string) => Promise<boolean | null>;
  setDismissed: (userId: string) => Promise<void>;
}

type UserId = string | null | undefined;

const STORAGE_KEY = 'velta-attach-feature-tip-v1';

let installedStorage: FeatureTipStorage | undefined;
let installedRemote: FeatureTipRemote | undefined;
/** Who has dismissed the tip on this device; nothing until the storage has been asked. */
let dismissedBy: Set<string> | undefined;

export function setAttachmentFeatureTipStorage(storage: FeatureTipStorage) {
  installedStorage = storage;
  dismissedBy = undefined;
}

export function setAttachmentFeatureTipRemote(remote: FeatureTipRemote) {
  installedRemote = remote;
}

const deviceStorage = (): FeatureTipStorage | undefined => installedStorage ?? globalThis.localStorage;

/** Nothing about the tip fails outwards. */
async function attempt<Result>(what: string, run: () => MaybeLater<Result>): Promise<Result | undefined> {
  try {
    return await run();
  } catch (error) {
    console.warn(`[attachFeatureTip] ${what} failed`, error);
    return undefined;
  }
}

function storedUserIds(text: unknown): string[] {
  const record = parseJsonRecord(text) ?? {};
  const wrapped = isRecord(record.state) ? record.state.dismissedByUserId : undefined;
  const byUserId = isRecord(wrapped) ? wrapped : record;
  return Object.keys(byUserId).filter((userId) => byUserId[userId] === true);
}

/** Adds the stored entries to those in memory: at once, where the storage answers at once. */
async function mergeStored(): Promise<Set<string>> {
  const users = (dismissedBy ??= new Set());
  const answer = deviceStorage()?.getItem(STORAGE_KEY);
  for (const userId of storedUserIds(typeof answer === 'string' ? answer : await answer)) users.add(userId);
  return users;
}

function dismissLocally(userId: string) {
  (dismissedBy ??= new Set()).add(userId);
  return attempt('write local', async () => {
    const entries = [...(await mergeStored())].map((id) => [id, true]);
    await deviceStorage()?.setItem(STORAGE_KEY, JSON.stringify(Object.fromEntries(entries)));
  });
}

/** What this device knows at this moment. */
export function isAttachFeatureTipDismissed(userId: UserId): boolean {
  if (!userId) return false;
  if (!dismissedBy) void attempt('read local', mergeStored);
  return dismissedBy?.has(userId) ?? false;
}

/** A dismissal that only the device or only the account knows is copied to the other. */
export async function readAttachFeatureTipDismissed(userId: UserId, remote = installedRemote): Promise<boolean> {
  if (!userId) return false;
  await attempt('read local', mergeStored);
  const onDevice = isAttachFeatureTipDismissed(userId);
  if (!remote) return onDevice;
  const onAccount = await attempt('read remote', () => remote.getDismissed(userId));
  if (onAccount && !onDevice) await dismissLocally(userId);
  if (onAccount === false && onDevice) void attempt('migrate local→remote', () => remote.setDismissed(userId));
  return onDevice || Boolean(onAccount);
}

export function dismissAttachFeatureTip(userId: UserId, remote = installedRemote) {
  if (!userId) return;
  void dismissLocally(userId);
  if (remote) void attempt('write remote', () => remote.setDismissed(userId));
}
