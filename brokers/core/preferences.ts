import { watchBrokerUser } from './brokerUser';
import { brokerSettings } from './slots';
import type { GetBrokerFields, SetBrokerFields } from './state';
import { trackBroker } from './tracking';

export const HIDE_AMOUNTS_SETTING_KEY = 'velta.account.hideAmounts';
export const PROMO_DISMISSED_SETTING_KEY = 'velta.account.brokerPromoDismissed';

const PROMO_KEY = 'broker_connect';

const read = async (key: string) => brokerSettings()?.get(key);

/** The choice holds on this device also when the service does not take it. */
function save(key: string, value: boolean) {
  brokerSettings()
    ?.set(key, String(value))
    .catch(() => undefined);
}

/** The actions of the broker store for hidden amounts and the promo. None of them fails. */
export function preferenceActions(set: SetBrokerFields, get: GetBrokerFields) {
  let eyePresses = 0;

  async function loadHideAmounts() {
    const isSameUser = watchBrokerUser();
    const pressesBefore = eyePresses;
    const value = await read(HIDE_AMOUNTS_SETTING_KEY).catch(() => undefined);
    if (!isSameUser() || eyePresses !== pressesBefore) return;
    if (value === 'true' || value === 'false') set({ hideAmounts: value === 'true' });
  }

  function setHideAmounts(hideAmounts: boolean) {
    eyePresses += 1;
    set({ hideAmounts });
    save(HIDE_AMOUNTS_SETTING_KEY, hideAmounts);
  }

  async function loadPromo() {
    const isSameUser = watchBrokerUser();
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
    if (!get().promoKey) return;
    trackBroker('promo_action', { promo_type: 'chip', action });
    set({ promoKey: null });
    save(PROMO_DISMISSED_SETTING_KEY, true);
  }

  return { loadHideAmounts, setHideAmounts, loadPromo, reloadPromo, dismissPromo };
}
