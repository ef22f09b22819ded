import AsyncStorage from '@react-native-async-storage/async-storage';

import {
  ATTACH_FEATURE_TIP_DISMISSED_VALUE,
  ATTACH_FEATURE_TIP_SETTING_KEY,
  isAttachFeatureTipDismissedValue,
  setAttachmentFeatureTipRemote,
  setAttachmentFeatureTipStorage,
} from '@/attachments/featureTip';
import { isUnauthorizedError } from '@/service/unauthorized';
import { getAppConfigByUid, setAppConfigByUid, silentCommonApi } from '@/service/userSettings';

setAttachmentFeatureTipStorage(AsyncStorage);

setAttachmentFeatureTipRemote({
  getDismissed: async () => {
    try {
      const settings = await getAppConfigByUid(silentCommonApi);
      return isAttachFeatureTipDismissedValue(
        settings.find(({ key }) => key === ATTACH_FEATURE_TIP_SETTING_KEY)?.value,
      );
    } catch (error) {
      if (!isUnauthorizedError(error)) console.warn('[attachFeatureTip] get setting failed', error);
      return null;
    }
  },
  setDismissed: async () => {
    await setAppConfigByUid(ATTACH_FEATURE_TIP_SETTING_KEY, ATTACH_FEATURE_TIP_DISMISSED_VALUE, silentCommonApi);
  },
});
