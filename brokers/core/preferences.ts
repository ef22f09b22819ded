/*
 * Keeps two choices of the person with the service: whether amounts are hidden, and whether the
 * broker promo has been dismissed. A press on the eye shows at once, is noted in local storage and
 * then goes to the service, and the note is emptied when the service has taken it. Loading looks
 * at that note first and sends a leftover choice again. Replies that belong to another user or to
 * an earlier press change nothing.
 */
import { createChanges } from '@/service/utils/changes';
import { useAuthStore } from '@/session/authStore';

import { onBrokerUserChange, watchBrokerUser } from './brokerUser';
import { brokerSettings } from './slots';
import type { GetBrokerFields, SetBrokerFields } from './state';
import { readJson, writeJson } from './storage';
import { trackBroker } from './tracking';

export const HIDE_AMOUNTS_SETTING_KEY = 'velta.account.hideAmounts';
export const PROMO_DISMISSED_SETTING_KEY = 'velta.account.brokerPromoDismissed';

const PROMO_KEY = 'broker_connect';

const read = async (key: string) => brokerSettings()?.get(key);

/** Saves go out one after the other, so that the last one stands. */
const saves = createChanges();
onBrokerUserChange(saves.forget);

const save = (key: string, value: boolean) => saves.make(async () => brokerSettings()?.set(key, String(value)));

/** Holds a choice until the service has taken it, also over a restart. */
const unsavedKey = () => `velta.broker.unsavedHideAmounts.${useAuthStore.getState().userId}`;

/** The actions of the broker store for hidden amounts and the promo. None of them fails. */
export function preferenceActions(set: SetBrokerFields, get: GetBrokerFields) {
  let eyePresses = 0;

  async function loadHideAmounts() {
    const isSameUser = watchBrokerUser();
    const pressesBefore = eyePresses;
    // A press during the load makes the value being read outdated, so it is dropped.
    const isWanted = () => isSameUser() && eyePresses === pressesBefore;
    const { unsaved } = await readJson(unsavedKey(), { unsaved: undefined });
    // The leftover choice goes through the same path as a press, which shows it and tries the save
    // again.
    if (isWanted() && typeof unsaved === 'boolean') return setHideAmounts(unsaved);
    const value = await read(HIDE_AMOUNTS_SETTING_KEY).catch(() => undefined);
    if (isWanted() && (value === 'true' || value === 'false')) set({ hideAmounts: value === 'true' });
  }

  function setHideAmounts(hideAmounts: boolean) {
    const isSameUser = watchBrokerUser();
    // Built before the save starts: by the time of the reply another person may be signed in, and
    // the key would be theirs.
    const key = unsavedKey();
    eyePresses += 1;
    const press = eyePresses;
    const isLatest = () => isSameUser() && press === eyePresses;
    set({ hideAmounts });
    writeJson(key, { unsaved: hideAmounts });
    save(HIDE_AMOUNTS_SETTING_KEY, hideAmounts).then(
      () => {
        if (!isLatest()) return;
        writeJson(key, {});
        set({ isEyeUnsaved: false });
      },
      () => isLatest() && set({ isEyeUnsaved: true }),
    );
  }

  async function loadPromo() {
    const isSameUser = watchBrokerUser();
    // A failed read counts as dismissed, so the promo stays away when the answer is not known.
    const isDismissed = await read(PROMO_DISMISSED_SETTING_KEY).then(
      (value) => value === 'true',
      () => true,
    );
    if (isSameUser()) set({ promoKey: isDismissed ? null : PROMO_KEY });
  }

  function reloadPromo() {
    set({ promoKey: undefined });
    void loadPromo();
  }

  function dismissPromo(action: string) {
    // Without a shown promo nothing is tracked or saved, so a second press counts once.
    if (!get().promoKey) return;
    trackBroker('promo_action', { promo_type: 'chip', action });
    set({ promoKey: null });
    save(PROMO_DISMISSED_SETTING_KEY, true).catch(() => undefined);
  }

  return { loadHideAmounts, setHideAmounts, loadPromo, reloadPromo, dismissPromo };
}
