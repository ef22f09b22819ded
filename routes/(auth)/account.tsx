export { AccountScreen as default } from '@/signin/account/AccountScreen';
