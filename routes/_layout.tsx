export { RootLayout as default } from '@/shell/start/RootLayout';

/** Without this, "/" would open the welcome screen, whose group names its own first screen. */
export const unstable_settings = { anchor: 'index' };
