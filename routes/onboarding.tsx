export { Onboarding as default } from '@/onboarding/Onboarding';
