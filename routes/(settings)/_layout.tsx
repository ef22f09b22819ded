export { SettingsGroupLayout as default } from '@/settings/SettingsGroupLayout';
