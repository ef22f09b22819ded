export { LazyH5Screen as default } from '@/quintara-link/web/lazyScreens';
