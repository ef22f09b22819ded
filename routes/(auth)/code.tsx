import { lazyScreen } from '@/shell/ui-kit/lazyScreen';
import { loadPhoneForms } from '@/signin/loadPhoneForms';

export default lazyScreen(async () => (await loadPhoneForms()).CodeScreen);
