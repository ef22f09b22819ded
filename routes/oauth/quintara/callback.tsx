export { QuintaraOAuthCallbackScreen as default } from '@/shell/QuintaraOAuthCallbackScreen';
