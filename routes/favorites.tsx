import { lazyScreen } from '@/shell/ui-kit/lazyScreen';

export default lazyScreen(async () => (await import('@/home/FavoritesScreen')).FavoritesScreen);
