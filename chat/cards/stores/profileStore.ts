import { create } from 'zustand';

import { useSettingStore } from './settingStore';

const ACCOUNT_OPEN_STATUS = 11;
const MOMENT_PRIVACY_SETTING = 'moment:privacy:can:read';

type MomentAccess = 'notReady' | 'notOpenAccount' | 'notDeposit' | 'notOpenPrivacySwitch' | 'freeToGo';

interface AccessFacts {
  profilePrivacy?: { watchlistVisible: boolean; yieldVisible: boolean; momentVisible: boolean };
  canReadMoments?: { canView: boolean; lastFreeDays: number };
  masterAccountStatus?: { masterAccountOpenStatus: number };
}

interface ProfileState extends AccessFacts {
  setState: (facts: AccessFacts) => void;
  clear: () => void;
  isOpenAccountSuccess: () => boolean;
  isMomentPrivacyControlTurnOn: () => boolean;
  didIFullOpenMyAllPrivacyInformation: () => boolean;
  auth: () => MomentAccess;
  canReadMomentFullInformation: () => boolean;
}

/** Whether the person may see the trades of star traders in full. While the facts are unknown, they stay hidden. */
export const useProfileStore = create<ProfileState>()((set, get) => ({
  setState: (facts) => set(facts),
  clear: () => set({ profilePrivacy: undefined, canReadMoments: undefined, masterAccountStatus: undefined }),
  isOpenAccountSuccess: () => get().masterAccountStatus?.masterAccountOpenStatus === ACCOUNT_OPEN_STATUS,
  isMomentPrivacyControlTurnOn: () => useSettingStore.getState().getSetting(MOMENT_PRIVACY_SETTING) === 'false',
  didIFullOpenMyAllPrivacyInformation() {
    const privacy = get().profilePrivacy;
    return Boolean(privacy?.watchlistVisible && privacy.yieldVisible && privacy.momentVisible);
  },
  auth() {
    const state = get();
    if (!state.profilePrivacy || !state.canReadMoments || !state.masterAccountStatus) return 'notReady';
    if (!state.canReadMoments.canView) return state.isOpenAccountSuccess() ? 'notDeposit' : 'notOpenAccount';
    if (state.canReadMoments.lastFreeDays > -1) return 'notDeposit';
    const hidesOwnTrades = state.isMomentPrivacyControlTurnOn() && !state.didIFullOpenMyAllPrivacyInformation();
    return hidesOwnTrades ? 'notOpenPrivacySwitch' : 'freeToGo';
  },
  canReadMomentFullInformation: () => get().auth() !== 'notOpenPrivacySwitch' && Boolean(get().canReadMoments?.canView),
}));
