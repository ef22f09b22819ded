export { GoogleOAuthCallbackScreen as default } from '@/shell/GoogleOAuthCallbackScreen';
