export const ATTACH_FEATURE_TIP_SETTING_KEY = 'velta.attach.featureTip.dismissed';
export const ATTACH_FEATURE_TIP_DISMISSED_VALUE = 'true';

export const isAttachFeatureTipDismissedValue = (value: unknown) => value === true || value === 'true' || value === '1';

export interface FeatureTipStorage {
  get: (key: string) => Promise<string | null>;
  set: (key: string, value: string) => Promise<void>;
  remove: (key: string) => Promise<void>;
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
