export { LazyOAuthScreen as default } from '@/quintara-link/web/lazyScreens';
