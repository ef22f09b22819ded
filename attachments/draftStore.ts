import { create } from 'zustand';

import type { AttachmentCard, AttachmentRef } from './types';

/** A picked file before its upload. */
export interface AttachmentSource {
  uri: string;
  name: string;
  mimeType: string;
  /** 0 when the picker reports none. */
  size: number;
  /** The picture has a format that the service does not take. */
  isForeign?: boolean;
}

/** A browser's file object may stand in for a source. */
export type PickedFile = AttachmentSource | File;

/** One attachment of a composer. */
export interface AttachmentDraft {
  localId: string;
  status: 'uploading' | 'ready' | 'failed';
  displayName: string;
  mimeType: string;
  size: number;
  localPreviewUrl?: string;
  /** Percentage of the upload. */
  progress?: number;
  /** Kept, so that a failed upload can be tried again. */
  source?: PickedFile;
  /** Present once the draft is ready. */
  attachment?: AttachmentCard;
  errorMessage?: string;
}

/** One shared list, so that a composer without attachments is not drawn again. */
export const EMPTY_ATTACHMENT_DRAFTS: AttachmentDraft[] = [];

export const createLocalId = (): string => `att_${Date.now().toString(36)}_${Math.random().toString(36).slice(2, 8)}`;

/** The composers outside a chat keep their drafts under a name. */
export const homeAttachmentChatKey = (name: string) => `home:${name}`;

export const draftsToAttachmentRefs = (drafts: readonly AttachmentDraft[]): AttachmentRef[] =>
  draftsToChatAttachments(drafts)
    .filter(({ attachmentId }) => attachmentId)
    .map(({ attachmentId }) => ({ attachmentId }));

export const draftsToChatAttachments = (drafts: readonly AttachmentDraft[]): AttachmentCard[] =>
  drafts.flatMap(({ status, attachment }) => (status === 'ready' && attachment ? [attachment] : []));

interface AttachmentDraftState {
  byChatKey: Record<string, AttachmentDraft[]>;
  getDrafts: (key: string) => AttachmentDraft[];
  setDrafts: (key: string, drafts: AttachmentDraft[]) => void;
  addDraft: (key: string, draft: Omit<AttachmentDraft, 'localId'> & { localId?: string }) => string;
  updateDraft: (key: string, localId: string, patch: Partial<AttachmentDraft>) => void;
  removeDraft: (key: string, localId: string) => void;
  clearDrafts: (key: string) => void;
  migrateDrafts: (from: string, to: string) => void;
  hasUploading: (key: string) => boolean;
  hasFailed: (key: string) => boolean;
  readyRefs: (key: string) => AttachmentRef[];
  readyAttachments: (key: string) => AttachmentCard[];
}

export function releasePreview({ localPreviewUrl }: Pick<AttachmentDraft, 'localPreviewUrl'>) {
  if (!localPreviewUrl?.startsWith('blob:')) return;
  try {
    URL.revokeObjectURL(localPreviewUrl);
  } catch {
    // the address goes with the page
  }
}

function without(byChatKey: Record<string, AttachmentDraft[]>, key: string) {
  const { [key]: _removed, ...rest } = byChatKey;
  return rest;
}

/** The attachments of every composer, in memory only. */
export const useAttachmentDraftStore = create<AttachmentDraftState>()((set, get) => ({
  byChatKey: {},
  getDrafts: (key) => {
    const drafts = get().byChatKey[key];
    return drafts?.length ? drafts : EMPTY_ATTACHMENT_DRAFTS;
  },
  setDrafts: (key, drafts) => set(({ byChatKey }) => ({ byChatKey: { ...byChatKey, [key]: drafts } })),
  addDraft: (key, draft) => {
    const localId = draft.localId || createLocalId();
    get().setDrafts(key, [...get().getDrafts(key), { ...draft, localId }]);
    return localId;
  },
  updateDraft: (key, localId, patch) => {
    const drafts = get().getDrafts(key);
    if (!drafts.some((draft) => draft.localId === localId)) return;
    get().setDrafts(
      key,
      drafts.map((draft) => (draft.localId === localId ? { ...draft, ...patch } : draft)),
    );
  },
  removeDraft: (key, localId) => {
    const drafts = get().getDrafts(key);
    const removed = drafts.filter((draft) => draft.localId === localId);
    if (removed.length === 0) return;
    removed.forEach(releasePreview);
    get().setDrafts(
      key,
      drafts.filter((draft) => draft.localId !== localId),
    );
  },
  clearDrafts: (key) => {
    get().getDrafts(key).forEach(releasePreview);
    if (key in get().byChatKey) set(({ byChatKey }) => ({ byChatKey: without(byChatKey, key) }));
  },
  migrateDrafts: (from, to) => {
    if (!from || !to || from === to) return;
    const moved = get().getDrafts(from);
    if (moved.length === 0) return;
    set(({ byChatKey }) => ({
      byChatKey: { ...without(byChatKey, from), [to]: [...(byChatKey[to] ?? []), ...moved] },
    }));
  },
  hasUploading: (key) =>
    get()
      .getDrafts(key)
      .some(({ status }) => status === 'uploading'),
  hasFailed: (key) =>
    get()
      .getDrafts(key)
      .some(({ status }) => status === 'failed'),
  readyRefs: (key) => draftsToAttachmentRefs(get().getDrafts(key)),
  readyAttachments: (key) => draftsToChatAttachments(get().getDrafts(key)),
}));
