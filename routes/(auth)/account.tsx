import { lazyScreen } from '@/shell/ui-kit/lazyScreen';
import { loadFormScreens } from '@/signin/loadFormScreens';

export default lazyScreen(async () => (await loadFormScreens()).AccountScreen);
