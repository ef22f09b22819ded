// These share the kit, so they load together, when the settings are first opened.
export { CropAvatarScreen } from './account/CropAvatarScreen';
export { SettingsAccountScreen } from './account/SettingsAccountScreen';
export { MeScreen } from './MeScreen';
export { SettingsHelpScreen } from './SettingsHelpScreen';
export { SettingsAboutScreen } from './updates/SettingsAboutScreen';
export { SettingsOtaScreen } from './updates/SettingsOtaScreen';
