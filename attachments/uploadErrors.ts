import { isRecord } from '@/service/utils/unknownValues';

export type UploadError = Error & { code?: string };

const LONGEST_DESCRIPTION = 500;

const tellsSomething = (text: unknown): text is string =>
  typeof text === 'string' && text !== '' && text !== '[object Object]';

/** The `code` of whatever was thrown, as text. */
export function errorCodeOf(error: unknown): string | undefined {
  const code = isRecord(error) ? error.code : undefined;
  return typeof code === 'string' || typeof code === 'number' ? String(code) : undefined;
}

export const uploadError = (message: string, code?: string): UploadError =>
  Object.assign(new Error(message), code ? { code } : undefined);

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
  const told = isRecord(value) ? [value.message, value.error].find(tellsSomething) : undefined;
  return uploadError(told ?? asJson(value) ?? '上传失败', errorCodeOf(value));
}
