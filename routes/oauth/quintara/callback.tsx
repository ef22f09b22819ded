export { QuintaraOAuthCallbackScreen as default } from '@/shell/start/links/QuintaraOAuthCallbackScreen';
