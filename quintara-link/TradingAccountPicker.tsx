/*
 * Draws the paper account as a selectable card and, below it, either the linked live account as a
 * second one or the card that offers a link. Which card is selected follows from the link state
 * alone. A tap reports a click and calls onPick, so the selection moves only once the owner has
 * changed that state.
 */
import { Text, View } from 'react-native';

import type { AccountType } from '@/analytics/flowIds';
import { NativeQuintaraAccountCard } from '@/chat/cards/quintara/NativeQuintaraAccountCard';
import { useChatCardClick } from '@/chat/cards/tracking';
import { useTranslation } from '@/i18n/useTranslation';
import { useAuthStore } from '@/session/authStore';
import { useUserProfileStore } from '@/session/profileStore';
import { resolveUserAvatarDisplay } from '@/shell/ui-kit/avatar';

import { QuintaraAccountCard } from './QuintaraAccountCard';
import { useLinkedAccountCard } from './useLinkedAccountCard';

const VIRTUAL_CASH = '$1,000,000';

interface TradingAccountPickerProps {
  /** A switch is running. */
  busy?: boolean;
  onPick: (kind: AccountType) => void;
  /** Links a live account. */
  onPressLink: () => void;
  onPressDisconnect?: () => void;
}

const nothing = () => {};

/** Offers the paper account, and the live one or a link to it. The owner does the switching. */
export function TradingAccountPicker({
  busy = false,
  onPick,
  onPressLink,
  onPressDisconnect,
}: TradingAccountPickerProps) {
  const { t } = useTranslation('profile');
  const link = useLinkedAccountCard();
  const profile = useUserProfileStore((state) => state.profile);
  const userId = useAuthStore((state) => state.userId);
  const reportClick = useChatCardClick();
  // Stands after the hooks, because React needs the same hooks in the same order on each render.
  // Without it the paper account would be marked as current until the link is known.
  if (link.status === 'loading') return null;

  const linked = link.status === 'bound';
  // Anything but a linked live account counts as paper: no link at all, or a link whose
  // accountType is not 'live'.
  const current = linked && link.accountType === 'live' ? 'live' : 'paper';
  const currentBadge = t('velta_account_picker_current');
  const liveBadge = t('velta_account_picker_live_tag');

  const { boundLabel, unbind, live, paper } = link.labels;
  // Shared by both cards. The status is 'bound' even on the paper card of a person without a link,
  // since that card too shows an account and not the offer.
  const card = {
    status: 'bound' as const,
    brandLogoUri: link.brandLogoUri,
    labels: { boundLabel, unbind, live, paper, switchAccount: '', bindTitle: '', bindAction: '' },
    disabled: busy,
    onPressBind: nothing,
    onPressSwitch: nothing,
  };
  // While a switch runs, the card that is not current is the pending one: with paper current and
  // busy set, that is live.
  const choice = (kind: AccountType) => ({
    selected: kind === current,
    pending: busy && kind !== current,
    onSelect: () => {
      // Comes before the report, so taps on the current account or during a switch are neither
      // counted nor passed on.
      if (busy || kind === current) return;
      reportClick('switch_account', { target: kind });
      onPick(kind);
    },
  });

  return (
    <View className="gap-2.5">
      <NativeQuintaraAccountCard
        {...card}
        accountType="paper"
        displayName={profile?.nickname?.trim() || 'Velta'}
        avatarUrl={resolveUserAvatarDisplay(profile, userId).imageUri ?? undefined}
        option={{
          ...choice('paper'),
          label: paper,
          badge: current === 'paper' ? currentBadge : undefined,
          subline: t('velta_account_picker_virtual_cash', { amount: VIRTUAL_CASH }),
        }}
      />
      {linked ? (
        <>
          <NativeQuintaraAccountCard
            {...card}
            accountType="live"
            displayName={link.displayName}
            qvIdLabel={link.qvIdLabel}
            avatarUrl={link.avatarUrl}
            onPressUnbind={onPressDisconnect}
            option={{
              ...choice('live'),
              label: t('velta_account_picker_quintara_label'),
              badge: current === 'live' ? `${liveBadge} · ${currentBadge}` : liveBadge,
            }}
          />
          <Text className="px-1 font-geist text-[11.5px] leading-4 text-ink-mute">
            {t('velta_account_picker_footer')}
          </Text>
        </>
      ) : (
        <QuintaraAccountCard onPressBind={onPressLink} onPressSwitch={nothing} />
      )}
    </View>
  );
}
