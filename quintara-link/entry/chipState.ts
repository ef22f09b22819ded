import type { QuintaraBindState } from '../bindStore';

export type ChipState = 'unbound' | 'paper' | 'live';

type Link = Pick<QuintaraBindState, 'status' | 'accountType' | 'paperEnabled'>;

/** Nothing while the status loads. */
export function chipStateOf({ status, accountType, paperEnabled }: Link): ChipState | undefined {
  if (status === 'loading') return undefined;
  if (status === 'bound') return accountType === 'paper' ? 'paper' : 'live';
  return paperEnabled ? 'paper' : 'unbound';
}

export function chipLabelKey(state: ChipState, paperEnabled = false) {
  if (state === 'unbound') return 'velta_quintara_entry_bind';
  if (state === 'paper') return 'velta_settings_quintara_account_paper';
  return paperEnabled ? 'velta_account_picker_chip_live' : 'velta_settings_quintara_account_live';
}
