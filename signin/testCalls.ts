/** The calls of the sign-in, as tests name them. */
export const SEND_CODE = 'POST /verification/api/captcha/app/security/anonymous';
export const CHECK_CODE = 'PATCH /verification/api/captcha';
export const FIND_ACCOUNT = 'GET /account/api/users/accounts';
export const REGISTER = 'POST /account/api/users/accounts';
export const LOG_IN = 'POST /account/api/token';
