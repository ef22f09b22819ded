export { useBlockSettingStore } from './blockSettingStore';
export { useProfileStore } from './profileStore';
export { useSettingStore } from './settingStore';
export { createTickerStore, useTickerStore, useTickerWithLatest } from './tickerStore';
export { createVoskStarStore, useVoskStarStore } from './voskStarStore';
