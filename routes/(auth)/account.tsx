export { AccountScreen as default } from '@/signin/AccountScreen';
