import AsyncStorage from '@react-native-async-storage/async-storage';

import { isRecord, parseJsonRecord } from '@/service/utils/unknownValues';

const STORAGE_KEY = '@velta_native/quintara_bind_flows_v1';

/** A started flow, kept on the device until its result is reported. */
export interface BindFlowRecord {
  bindFlowId: string;
  entryPoint: string;
  isReauth: boolean;
  startedAt: number;
  /** The report of its result is under way. */
  reported?: boolean;
}

/** By flow id, as they were stored. */
type StoredRecords = Record<string, unknown>;

let lastStep = Promise.resolve();

/** One change after the other. Never rejects: a change that fails is dropped. */
export function changeBindFlowRecords(change: (records: StoredRecords) => void): Promise<void> {
  lastStep = lastStep
    .then(async () => {
      const records = parseJsonRecord(await AsyncStorage.getItem(STORAGE_KEY)) ?? {};
      change(records);
      if (Object.keys(records).length > 0) await AsyncStorage.setItem(STORAGE_KEY, JSON.stringify(records));
      else await AsyncStorage.removeItem(STORAGE_KEY);
    })
    .catch(() => {});
  return lastStep;
}

export function readBindFlowRecord(id: string, stored: unknown): BindFlowRecord | undefined {
  if (!isRecord(stored) || stored.bindFlowId !== id || typeof stored.entryPoint !== 'string') return undefined;
  return {
    bindFlowId: id,
    entryPoint: stored.entryPoint,
    isReauth: Boolean(stored.isReauth),
    startedAt: typeof stored.startedAt === 'number' ? stored.startedAt : 0,
    reported: Boolean(stored.reported),
  };
}

export const saveBindFlowRecord = (record: BindFlowRecord) =>
  changeBindFlowRecords((records) => {
    records[record.bindFlowId] = record;
  });

export const markBindFlowRecordReported = (id: string) =>
  changeBindFlowRecords((records) => {
    const record = records[id];
    if (isRecord(record)) record.reported = true;
  });

export const removeBindFlowRecord = (id: string) =>
  changeBindFlowRecords((records) => {
    delete records[id];
  });
