export { QuintaraOAuthCallback as default } from '@/shell/start/links/QuintaraOAuthCallbackScreen';
