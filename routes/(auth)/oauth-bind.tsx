export { OauthBindScreen as default } from '@/signin/oauth/OauthBindScreen';
