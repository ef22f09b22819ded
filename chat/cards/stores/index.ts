export { useBlockSettingStore } from './blockSettingStore';
export { useCardComposerStore, useReasoningPanelExpandStore, useToolPanelExpandStore } from './panelStores';
export { useProfileStore } from './profileStore';
export { useSettingStore } from './settingStore';
export { createTickerStore, useTickerStore, useTickerWithLatest } from './tickerStore';
export { createVoskStarStore, useVoskStarStore } from './voskStarStore';
