export { AppVersionUpdateModal } from './AppVersionUpdateModal';
export { OtaReloadModal } from './OtaReloadModal';
export { useAppVersion } from './useAppVersion';
