import { preventAutoHideAsync } from 'expo-splash-screen';

import { HOME_FACES, loadFace } from '@/shell/ui-kit/homeFaces';
import { AUTH_FACES } from '@/signin/authFaces';

// The start picture stays until `HomeFontsProvider` has the fonts.
void preventAutoHideAsync();

// No screen is drawn without its fonts, so they load while the rest of the app is still being evaluated.
for (const [name, source] of Object.entries({ ...HOME_FACES, ...AUTH_FACES })) {
  loadFace(name, source).catch(() => {}); // Whoever waits for the face learns of the failure.
}
