// For views outside the chat screen, which has a composer store and expand flags of its own.

import { create } from 'zustand';

import { readSavedRecord, saveRecord } from './savedRecords';

type InputRef = { current: { focus: () => void; blur: () => void } | null };
type SendMessage = (text: string) => unknown;

interface CardComposerState {
  inputRef?: InputRef;
  inputValue: string;
  locked: boolean;
  reasoningMode: boolean;
  sendMessage: SendMessage;
  setInputRef: (inputRef: InputRef) => void;
  setInputValue: (inputValue: string) => void;
  setLocked: (locked: boolean) => void;
  setReasoningMode: (reasoningMode: boolean) => void;
  setSendMessage: (sendMessage: SendMessage) => void;
  focus: () => void;
  blur: () => void;
}

export const useCardComposerStore = create<CardComposerState>()((set, get) => ({
  inputValue: '',
  locked: false,
  reasoningMode: true,
  sendMessage: () => {},
  setInputRef: (inputRef) => set({ inputRef }),
  setInputValue: (inputValue) => set({ inputValue }),
  setLocked: (locked) => set({ locked }),
  setReasoningMode: (reasoningMode) => set({ reasoningMode }),
  setSendMessage: (sendMessage) => set({ sendMessage }),
  focus: () => get().inputRef?.current?.focus(),
  blur: () => get().inputRef?.current?.blur(),
}));

interface ExpandState {
  expanded: Record<string, boolean>;
  setExpanded: (key: string, isExpanded: boolean) => void;
}

const createExpandStore = (storageName: string) =>
  create<ExpandState>()((set, get) => ({
    expanded: readSavedRecord(storageName, (value) => typeof value === 'boolean'),
    setExpanded(key, isExpanded) {
      set({ expanded: { ...get().expanded, [key]: isExpanded } });
      saveRecord(storageName, get().expanded);
    },
  }));

export const useToolPanelExpandStore = createExpandStore('tool-process-expand-storage');
export const useReasoningPanelExpandStore = createExpandStore('reasoning-panel-expand-storage');
