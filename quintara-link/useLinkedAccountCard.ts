import type { QuintaraAccountCardProps } from '@/chat/cards/quintara/accountCardProps';
import { useTranslation } from '@/i18n/useTranslation';

import { useQuintaraBindStore } from './bindStore';
import { QUINTARA_BRAND_LOGO_URI } from './brandLogo';
import { useLinkSession } from './linkSession';

type CardContent = Omit<QuintaraAccountCardProps, 'onPressBind' | 'onPressSwitch'>;

/** What the account card shows of the link, wherever it stands. */
export function useLinkedAccountCard(): CardContent {
  const { t } = useTranslation('profile');
  const { status, accountType, displayName, avatarUrl, qvId, paperEnabled, inDoubt } = useQuintaraBindStore();
  const isSessionRunning = useLinkSession((state) => state.isRunning);
  // Where a paper account is there already, only the live one is missing.
  const offer = paperEnabled
    ? {
        bindTitle: t('velta_account_picker_link_title'),
        bindDescription: t('velta_account_picker_link_desc'),
        bindAction: t('velta_account_picker_link_action'),
      }
    : {
        bindTitle: t('velta_settings_quintara_bind_card_title'),
        bindDescription: t('velta_settings_quintara_bind_card_description'),
        bindAction: t('velta_settings_quintara_bind_card_action'),
        bindProvider: t('velta_settings_quintara_bind_card_provider'),
      };
  return {
    status,
    accountType,
    displayName,
    avatarUrl,
    qvIdLabel: qvId ? t('velta_settings_quintara_qv_id', { id: qvId }) : undefined,
    brandLogoUri: QUINTARA_BRAND_LOGO_URI,
    isLinking: isSessionRunning || inDoubt,
    labels: {
      ...offer,
      boundLabel: t('velta_settings_quintara_bound_label'),
      unbind: t('velta_settings_quintara_unbind_action'),
      live: t('velta_settings_quintara_account_live'),
      paper: t('velta_settings_quintara_account_paper'),
      switchAccount: t(`velta_settings_quintara_account_switch_to_${accountType === 'paper' ? 'live' : 'paper'}`),
    },
  };
}
