/**
 * Names the codes for money transfers, deposits and the checks around opening an account.
 * DepositProgressStatus holds words; the others hold numbers, which TypeScript can also map back
 * to their names.
 */
export enum RecordTransferType {
  deposit = 0,
  withdraw = 1,
}

export enum RecordTransferOuterStatus {
  canceled = 0,
  processing = 1,
  success = 2,
  failed = 3,
  unfinished = 4,
}

export enum DepositProgressStatus {
  unsubmitted = 'unsubmitted',
  submitted = 'submitted',
  processing = 'processing',
  completed = 'completed',
  failed = 'failed',
  cancelled = 'cancelled',
}

export enum OCRStatus {
  UN_COMMIT = 0,
  COMMIT = 1,
}

/**
 * The value 9 stands apart from the run 0 to 3, so don't treat these as consecutive.
 */
export enum MainlandSupplementaryInfoAuditStatus {
  UN_COMMIT = 0,
  AUDIT_PENDING = 1,
  AUDIT_PASS = 2,
  AUDIT_REJECT = 3,
  NEED_NOT_SUBMIT = 9,
}

export enum InvestorType {
  UNKNOWN = 0,
  CHINA_MAINLAND = 1,
  FOREIGN = 2,
}

export enum HasNonMainlandBankCardEnum {
  UNKNOWN = 0,
  HAS = 1,
  DOES_NOT_HAVE = 2,
}

/**
 * Unknown is -1 here, not 0 as in InvestorType, and the numbers jump from 6 to 11 and 21.
 */
export enum MasterAccountOpenStatus {
  UNKNOWN = -1,
  PENDING_SUBMIT = 1,
  SYSTEM_AUDIT = 2,
  MANUAL_INITIAL_REVIEW = 3,
  MANUAL_SECONDARY_REVIEW = 4,
  APPROVED = 5,
  FINISHED = 6,
  USER_CONFIRMATION = 11,
  REJECTED = 21,
}

export enum DepositQuestionsAuditStatus {
  UNKNOWN = 0,
  SUBMIT_PENDING = 1,
  SUBMITTED = 2,
  AUDIT_PASS = 3,
  REJECT = 4,
}

export enum AddressAuditStatus {
  UNKNOWN = 0,
  SUBMIT_PENDING = 1,
  SUBMITTED = 2,
  AUDIT_PASS = 3,
  REJECT = 4,
}
