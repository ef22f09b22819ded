export { GoogleOAuthCallbackScreen as default } from '@/shell/start/links/GoogleOAuthCallbackScreen';
