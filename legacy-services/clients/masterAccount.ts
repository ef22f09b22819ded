/*
 * Covers money transfers and the state of the brokerage account. Most methods name a path and send
 * it at once, but transfer records take two steps: `getTransferRecordQuery` builds a full address,
 * and `fetchTransferRecordInfinite` later requests it. Replies are returned whole, without a check
 * of their code.
 */
import { type Cursor, GatewayApi, type Id, type Value } from './GatewayApi';

const ACCOUNTS = '/masterAccount/api/masterAccounts';
const QUESTIONS = '/masterAccount/api/questions';

/** As a type or a status, this asks for all of them. */
const ANY = -1;

interface TransferRecordFilter {
  type?: number | null;
  status?: number | null;
  startDate?: Value;
  endDate?: Value;
  cursor?: Cursor;
}

/** Deposits, withdrawals and their records. */
export class TransferApi extends GatewayApi {
  cancelWithdraw(withdrawalId: Id) {
    return this.call('DELETE', `${ACCOUNTS}/withdrawal/${withdrawalId}`);
  }

  getWithdrawReminder() {
    return this.get(`${ACCOUNTS}/withdrawal/remind`);
  }

  cancelWireTransfer(depositId: Id) {
    return this.call('PUT', `${ACCOUNTS}/deposit/cancel/${depositId}`);
  }

  getTransferRecordQuery({ type, status, startDate, endDate, cursor }: TransferRecordFilter = {}) {
    // Type and status are compared with `ANY` after null and undefined have become -1, so 0 stays
    // a real filter: type 0 with status -1 gives `limit=10&transferType=0`. The dates and the
    // cursor are tested for truth, so an empty text or 0 leaves them out.
    const query = [
      'limit=10',
      (type ?? ANY) !== ANY && `transferType=${type}`,
      (status ?? ANY) !== ANY && `status=${status}`,
      startDate && `startDate=${startDate}`,
      endDate && `endDate=${endDate}`,
      cursor && `cursor=${cursor}`,
    ];
    return `${this.baseUrl}${ACCOUNTS}/transfers?${query.filter(Boolean).join('&')}`;
  }

  /**
   * Expects the absolute address from `getTransferRecordQuery`; `getPage` rejects one that does
   * not start with this client's base address and a slash.
   */
  fetchTransferRecordInfinite(url: string) {
    return this.getPage(url);
  }

  getTransferRecordDetail(transferId: Id, transferType: Value) {
    return this.get(`${ACCOUNTS}/transfer/${transferId}/detail?transferType=${transferType}`);
  }
}

/** The state of the brokerage account, and its questionnaires. */
export class MasterAccountApi extends GatewayApi {
  getMasterAccountPath() {
    return `${this.baseUrl}${ACCOUNTS}/status`;
  }

  useGetMasterAccountPath() {
    return this.getMasterAccountPath();
  }

  getMasterAccount() {
    // The path method already includes the base address, so this goes through `getPage`; `get`
    // would put the base in front a second time.
    return this.getPage(this.getMasterAccountPath());
  }

  getUserStatusInfo() {
    return this.get('/_api/users/accounts/security/status');
  }

  submitQuestionnaire(data: object) {
    return this.post(`${QUESTIONS}/answers`, data);
  }

  getQuestionnaire(type: Value) {
    return this.get(`${QUESTIONS}?type=${type}`);
  }

  getAnswers(questionType: Value) {
    return this.get(`${QUESTIONS}/answers?questionType=${questionType}`);
  }
}
