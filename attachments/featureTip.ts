export const ATTACH_FEATURE_TIP_SETTING_KEY = 'velta.attach.featureTip.dismissed';
export const ATTACH_FEATURE_TIP_DISMISSED_VALUE = 'true';

export const isAttachFeatureTipDismissedValue = (value: unknown) => value === true || value === 'true' || value === '1';

type MaybeLater<Value> = Value | Promise<Value>;

/** The device's key-value storage; it may answer at once or later. */
export interface FeatureTipStorage {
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

/** What the app gives the tip at its start. The tip itself reads it. */
export const featureTipAccess: { storage?: FeatureTipStorage; remote?: FeatureTipRemote } = {};

export function setAttachmentFeatureTipStorage(storage: FeatureTipStorage) {
  featureTipAccess.storage = storage;
}

export function setAttachmentFeatureTipRemote(remote: FeatureTipRemote) {
  featureTipAccess.remote = remote;
}
