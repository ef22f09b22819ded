import { loadSettingsScreens } from '@/settings/loadSettingsScreens';
import { lazyScreen } from '@/shell/ui-kit/lazyScreen';

export default lazyScreen(async () => (await loadSettingsScreens()).SettingsAccountScreen);
