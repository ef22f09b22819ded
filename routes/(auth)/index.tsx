export { AuthWelcomeIndex as default } from '@/signin/AuthWelcomeIndex';
