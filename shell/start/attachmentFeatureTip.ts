import AsyncStorage from '@react-native-async-storage/async-storage';

import {
  ATTACH_FEATURE_TIP_DISMISSED_VALUE,
  ATTACH_FEATURE_TIP_SETTING_KEY,
  isAttachFeatureTipDismissedValue,
  setAttachmentFeatureTipRemote,
  setAttachmentFeatureTipStorage,
} from '@/attachments/featureTip';
import { isUnauthorizedError } from '@/service/unauthorized';
import { getUserSettingValue, setAppConfigByUid, silentCommonApi } from '@/service/userSettings';

setAttachmentFeatureTipStorage(AsyncStorage);

setAttachmentFeatureTipRemote({
  getDismissed: async () => {
    try {
      const value = await getUserSettingValue(ATTACH_FEATURE_TIP_SETTING_KEY, silentCommonApi);
      return isAttachFeatureTipDismissedValue(value);
    } catch (error) {
      if (!isUnauthorizedError(error)) console.warn('[attachFeatureTip] get setting failed', error);
      return null;
    }
  },
  setDismissed: async () => {
    await setAppConfigByUid(ATTACH_FEATURE_TIP_SETTING_KEY, ATTACH_FEATURE_TIP_DISMISSED_VALUE, silentCommonApi);
  },
});
