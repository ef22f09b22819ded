import { type Href, useFocusEffect } from 'expo-router';

import { consumeSettingsReturnHref, HOME_HREF } from '@/history/settingsReturn';
import { onBackPress } from '@/platform/backButton';
import { goBackOr } from '@/shell/ui-kit/goBack';

/** Without a screen below, the settings lead back to the tab from which the drawer opened them. */
function leaveSettings() {
  goBackOr((consumeSettingsReturnHref() ?? HOME_HREF) as Href);
}

const listenWhileFocused = () =>
  onBackPress(() => {
    leaveSettings();
    return true;
  });

/** The way out of the settings home, also by the phone's back button. */
export function useSettingsBack() {
  useFocusEffect(listenWhileFocused);
  return leaveSettings;
}
