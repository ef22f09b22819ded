import { isRecord } from '@/service/utils/unknownValues';

export interface LinkFailure {
  /** The service's business code, as text. */
  code?: string;
  message: string;
}

/** What a rejected call tells: it may be an error, the body of an error reply, or anything else. */
export function readLinkFailure(rejection: unknown): LinkFailure {
  const { code, message } = isRecord(rejection) ? rejection : { code: undefined, message: undefined };
  return {
    code: typeof code === 'number' || (typeof code === 'string' && code) ? String(code) : undefined,
    message: typeof message === 'string' ? message : '',
  };
}

export const errorMessageOr = (rejection: unknown, fallback: string) =>
  (rejection instanceof Error && rejection.message) || fallback;
