export { AuthLayout as default } from '@/signin/AuthLayout';

/** A form that is opened directly gets the welcome screen beneath it. */
export const unstable_settings = { anchor: 'index' };
