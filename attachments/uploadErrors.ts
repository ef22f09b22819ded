import { isForPeople } from '@/service/apiErrors';
import { isRecord, replyCode } from '@/service/utils/unknownValues';

/**
 * Who wrote the message. The app and the service write for people; what the app tells developers, and whatever phone,
 * network and storage say, nobody else understands.
 */
type Author = 'app' | 'service' | 'developer' | 'system';

type UploadError = Error & { code?: string; author?: Author };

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

export const uploadError = (message: string, code?: string, author: Author = 'app'): UploadError =>
  Object.assign(new Error(message), { author }, code ? { code } : undefined);

/** Nothing for a message that only developers understand. */
export function messageForPerson(error: unknown): string | undefined {
  if (!(error instanceof Error) || MARKUP.test(error.message) || !isForPeople(error.message)) return undefined;
  const { author = 'app' }: UploadError = error;
  return author === 'app' || author === 'service' ? error.message : undefined;
}

/** The app's own texts hold no name and no address. */
export const messageForLog = (error: UploadError): string =>
  error.author === 'app' || error.author === 'developer' ? error.message : kindOfError(error);

function asJson(value: unknown): string | undefined {
  try {
    const json = JSON.stringify(value);
    return json === '{}' ? undefined : json?.slice(0, LONGEST_DESCRIPTION);
  } catch {
    return undefined;
  }
}

/** A refusal of the service carries a code of its own, that of a gateway none, and a crash the code of its status. */
export function authorOfReply(reply: { code?: unknown }): Author {
  const code = replyCode(reply.code);
  const isOwnCode = code !== undefined && code !== 0 && code !== 200 && !(code >= 500 && code <= 599);
  return isOwnCode ? 'service' : 'system';
}

/** A refused call rejects with the body of its reply, which is no error object. */
export function normalizeUploadError(value: unknown): UploadError {
  if (value instanceof Error && tellsSomething(value.message)) {
    return Object.assign(value, { author: (value as UploadError).author ?? 'system' });
  }
  const reply = isRecord(value) ? value : {};
  const told = [reply.message, reply.error].find(tellsSomething);
  const author = told && told === reply.message ? authorOfReply(reply) : 'system';
  return uploadError(told ?? asJson(value) ?? '上传失败', errorCodeOf(value), author);
}
