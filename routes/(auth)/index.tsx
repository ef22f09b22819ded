export { AuthWelcomeIndex as default } from '@/signin/welcome/AuthWelcomeIndex';
