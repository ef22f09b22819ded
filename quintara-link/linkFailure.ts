import { isNoReplyError } from '@/service/apiErrors';
import { isRecord } from '@/service/utils/unknownValues';

interface LinkFailure {
  /** The service's business code, as text. */
  code?: string;
  message: string;
  /** The call may have arrived all the same. */
  isWithoutReply: boolean;
}

/** What a rejected call tells: it may be an error, the body of an error reply, or anything else. */
export function readLinkFailure(rejection: unknown): LinkFailure {
  const { code, message } = isRecord(rejection) ? rejection : { code: undefined, message: undefined };
  const isWithoutReply = isNoReplyError(rejection);
  // The platform's errors have codes of their own, such as that of an abort.
  const isServiceCode = !isWithoutReply && (typeof code === 'number' || (typeof code === 'string' && code !== ''));
  return {
    code: isServiceCode ? String(code) : undefined,
    message: typeof message === 'string' ? message : '',
    isWithoutReply,
  };
}

export const errorMessageOr = (rejection: unknown, fallback: string) =>
  (rejection instanceof Error && rejection.message) || fallback;
