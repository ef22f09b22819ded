import { trackQvUnbindResult } from '@/analytics/cardTrackers';
import { getCurrentPageId } from '@/analytics/currentPage';
import { useTranslation } from '@/i18n/useTranslation';

import { useQuintaraBindStore, watchLinkOwner } from '../bindStore';
import { readLinkFailure } from '../linkFailure';
import { useSingleRun } from '../useSingleRun';
import { QuintaraBindConnectionHeader } from './QuintaraBindConnectionHeader';
import { QuintaraDialog } from './QuintaraDialog';

interface QuintaraUnbindModalProps {
  visible: boolean;
  onClose: () => void;
  onUnbindSuccess: () => void;
  /** Gets the text to show; the dialog stays open. */
  onError?: (text: string) => void;
  title?: string;
  body?: string;
}

const accountNow = () => ({
  account_type: useQuintaraBindStore.getState().accountType,
  page_id: getCurrentPageId() ?? undefined,
});

/** Asks before the link is removed, and removes it. */
export function QuintaraUnbindModal({
  visible,
  onClose,
  onUnbindSuccess,
  onError,
  title,
  body,
}: QuintaraUnbindModalProps) {
  const { t } = useTranslation('profile');
  const unbind = useQuintaraBindStore((state) => state.unbind);
  const { busy, run, isRunning } = useSingleRun();

  const handleUnbind = () =>
    run(async () => {
      // Read first: afterwards the store no longer knows which account was linked.
      const report = { ...accountNow(), action: 'confirm' } as const;
      const isSameOwner = watchLinkOwner();
      const failure = await unbind().then(() => undefined, readLinkFailure);
      if (!isSameOwner()) return;
      if (failure) {
        trackQvUnbindResult({ ...report, status: 'fail', fail_code: failure.code || failure.message || 'unknown' });
        onError?.(t('velta_settings_quintara_unbind_failed'));
      } else {
        trackQvUnbindResult({ ...report, status: 'success' });
        onClose();
        onUnbindSuccess();
      }
    });

  function cancel() {
    if (!isRunning()) trackQvUnbindResult({ ...accountNow(), action: 'cancel' });
    onClose();
  }

  return (
    <QuintaraDialog
      visible={visible}
      header={<QuintaraBindConnectionHeader />}
      title={title ?? t('velta_settings_quintara_unbind_title')}
      body={body ?? t('velta_settings_quintara_unbind_body')}
      confirmLabel={t('velta_settings_quintara_unbind_confirm')}
      cancelLabel={t('velta_settings_quintara_unbind_cancel')}
      busy={busy}
      onConfirm={handleUnbind}
      onClose={cancel}
    />
  );
}
