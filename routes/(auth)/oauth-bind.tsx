export { OauthBindScreen as default } from '@/signin/OauthBindScreen';
