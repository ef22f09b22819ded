import { create } from 'zustand';

import { isRecord } from '@/service/utils/unknownValues';

import { readSavedRecord, saveRecord } from './savedRecords';

const STORAGE_NAME = 'setting-storage';

export interface BlockSetting {
  defaultBackTestTimeframe: string;
}

interface BlockSettingState {
  blockSettings: Record<string, BlockSetting>;
  setBlockSetting: (blockId: string, setting: BlockSetting) => void;
  /** Gives a default where none is stored, and stores nothing. */
  getBlockSetting: (blockId: string) => BlockSetting;
  ensureBlockSetting: (blockId: string) => BlockSetting;
}

const isBlockSetting = (value: unknown): value is BlockSetting =>
  isRecord(value) && typeof value.defaultBackTestTimeframe === 'string';

/** What the person last chose in the cards of each answer block. */
export const useBlockSettingStore = create<BlockSettingState>()((set, get) => ({
  blockSettings: readSavedRecord(STORAGE_NAME, isBlockSetting),
  setBlockSetting(blockId, setting) {
    set({ blockSettings: { ...get().blockSettings, [blockId]: setting } });
    saveRecord(STORAGE_NAME, get().blockSettings);
  },
  getBlockSetting: (blockId) => get().blockSettings[blockId] ?? { defaultBackTestTimeframe: '1year' },
  ensureBlockSetting(blockId) {
    const setting = get().getBlockSetting(blockId);
    if (!get().blockSettings[blockId]) get().setBlockSetting(blockId, setting);
    return setting;
  },
}));
