// For outsiders. It leads to the dialogs that are built from the kit: a screen that must stay light imports single files.
export { QuintaraBindModal } from '@/quintara-link/dialogs/QuintaraBindModal';
export { QuintaraUnbindModal } from '@/quintara-link/dialogs/QuintaraUnbindModal';
export { QuintaraAccountCard } from '@/quintara-link/QuintaraAccountCard';

export { SettingsDeleteAccountModal } from '../account/SettingsDeleteAccountModal';
export { NAME_MAX_LENGTH, NAME_MIN_LENGTH, type NameValidationResult, validateName } from '../nickname';
export { SettingsNameInput } from '../SettingsNameInput';
export { SettingsOtaDebugPanel } from '../updates/SettingsOtaDebugPanel';
export * from './cards';
export * from './icons';
export * from './localeLabels';
export * from './SettingsAvatar';
export * from './SettingsConfirmActionSheet';
export * from './SettingsLayout';
export * from './SettingsList';
export * from './SettingsOptionSheet';
export * from './tokens';
