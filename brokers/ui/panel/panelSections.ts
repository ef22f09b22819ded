import { PAPER_ID } from '../../core/accountRules';
import { type BrokerAccount, findAccount, isPaperMoney } from '../../core/brokers';

/** No card moves while the sheet is open: an account that is linked meanwhile joins the end. */
export function panelSections(accounts: readonly BrokerAccount[], openingOrder: readonly string[]) {
  const ids = new Set([...openingOrder, ...accounts.map(({ account_id }) => account_id)]);
  ids.delete(PAPER_ID);
  const shown = [...ids, PAPER_ID].flatMap((id) => findAccount(accounts, id) ?? []);
  return {
    live: shown.filter((account) => !isPaperMoney(account)),
    paper: [
      ...shown.filter(({ broker }) => broker === 'paper'),
      ...shown.filter(({ broker, mode }) => broker !== 'paper' && mode === 'paper'),
    ],
  };
}
