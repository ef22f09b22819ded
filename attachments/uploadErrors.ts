import { isForPeople } from '@/service/apiErrors';
import { isRecord } from '@/service/utils/unknownValues';

/** The app's own words hold neither names nor addresses; those of others may. */
type UploadError = Error & { code?: string; isOwnText?: boolean };

const LONGEST_DESCRIPTION = 500;
const MARKUP = /<[!?/]?[a-z]/i;

const tellsSomething = (text: unknown): text is string =>
  typeof text === 'string' && text !== '' && text !== '[object Object]';

/** The `code` of whatever was thrown, as text. */
export function errorCodeOf(error: unknown): string | undefined {
  const code = isRecord(error) ? error.code : undefined;
  return typeof code === 'string' || typeof code === 'number' ? String(code) : undefined;
}

/** What a log line may hold of any error: console lines reach the crash reports, and messages name files. */
export const kindOfError = (error: unknown): string =>
  errorCodeOf(error) ?? (error instanceof Error ? error.name : typeof error);

export const uploadError = (message: string, code?: string, isOwnText = true): UploadError =>
  Object.assign(new Error(message), { isOwnText }, code ? { code } : undefined);

/** Nothing for what nobody can read, such as the error page of a gateway. */
export const messageForPerson = (error: unknown): string | undefined =>
  error instanceof Error && isForPeople(error.message) && !MARKUP.test(error.message) ? error.message : undefined;

export const messageForLog = (error: UploadError): string => (error.isOwnText ? error.message : kindOfError(error));

function asJson(value: unknown): string | undefined {
  try {
    const json = JSON.stringify(value);
    return json === '{}' ? undefined : json?.slice(0, LONGEST_DESCRIPTION);
  } catch {
    return undefined;
  }
}

/** A refused call rejects with the body of its reply, which is no error object. */
export function normalizeUploadError(value: unknown): UploadError {
  if (value instanceof Error && tellsSomething(value.message)) return value;
  const { message, error }: Record<string, unknown> = isRecord(value) ? value : {};
  const told = [message, error].find(tellsSomething) ?? asJson(value);
  return uploadError(told ?? '上传失败', errorCodeOf(value), !told);
}
