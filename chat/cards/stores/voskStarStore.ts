import { create } from 'zustand';

import { type CardApi, getVoskStarList, type VoskStarUser } from '../cardApi';
import { createBatchReader, withFlags, withRecords } from './createBatchReader';
import { useStoreDemand } from './useStoreDemand';

const VOSK_STAR_TIME_TO_LIVE_MS = 3_600_000;

export interface VoskStarRecord {
  timestamp: number;
  user: VoskStarUser;
}

interface VoskStarState {
  voskStars: ReadonlyMap<string, VoskStarRecord>;
  loadingMap: ReadonlyMap<string, boolean>;
  /** Queues the id when there is no fresh record. */
  getVoskStar: (userId: string) => VoskStarRecord | undefined;
  /** The same answer without the queueing, for selectors. */
  peekVoskStar: (userId: string) => VoskStarRecord | undefined;
  isLoading: (userId: string) => boolean;
  /** Lately asked for in vain, and no older record is held either. */
  isFailed: (userId: string) => boolean;
  /** Asks again for those of whom nothing is held. */
  requestMissing: (userIds: readonly string[]) => void;
  setVoskStars: (records: readonly VoskStarRecord[]) => void;
  setVoskStar: (userId: string, record: VoskStarRecord) => void;
  setLoading: (userId: string, isLoading: boolean) => void;
}

export function createVoskStarStore(source: Pick<CardApi, 'getVoskStarList'>) {
  return create<VoskStarState>()((set, get) => {
    const setLoading = (userIds: string[], isLoading: boolean) =>
      set({ loadingMap: withFlags(get().loadingMap, userIds, isLoading) });

    const batches = createBatchReader({
      name: 'star traders',
      timeToLiveMs: VOSK_STAR_TIME_TO_LIVE_MS,
      held: (userId) => get().voskStars.get(userId),
      setLoading,
      async fetch(userIds) {
        const users = await source.getVoskStarList(userIds);
        const timestamp = Date.now();
        get().setVoskStars(users.map((user) => ({ timestamp, user })));
        return users.map(({ userId }) => String(userId));
      },
    });

    return {
      voskStars: new Map(),
      loadingMap: new Map(),
      getVoskStar: batches.read,
      peekVoskStar: batches.peek,
      isLoading: (userId) => get().loadingMap.get(userId) ?? false,
      isFailed: (userId) => batches.isMarkedMissing(userId) && !get().voskStars.has(userId),
      requestMissing: (userIds) => userIds.filter((userId) => !get().voskStars.has(userId)).forEach(batches.request),
      setVoskStars(records) {
        const byId = records.map((record) => [String(record.user.userId), record] as const);
        set({ voskStars: withRecords(get().voskStars, byId) });
      },
      setVoskStar: (userId, record) => set({ voskStars: new Map(get().voskStars).set(userId, record) }),
      setLoading: (userId, isLoading) => setLoading([userId], isLoading),
    };
  });
}

export const useVoskStarStore = createVoskStarStore({ getVoskStarList });

/** A star trader, asked for while the view shows. */
export function useVoskStar(userId: string) {
  const record = useVoskStarStore((state) => state.peekVoskStar(userId));
  const isLoading = useVoskStarStore((state) => state.isLoading(userId));
  const isFailed = useVoskStarStore((state) => state.isFailed(userId));
  useStoreDemand(useVoskStarStore, (state) => state.getVoskStar(userId));
  return { record, isLoading, isFailed };
}
