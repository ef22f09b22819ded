/**
 * Writes voice messages to the console behind one prefix, with a helper that describes request
 * headers without their values.
 */
const PREFIX = '[VOICE]';

export const voiceLog = (...values: unknown[]) => console.info(PREFIX, ...values);
export const voiceLogWarn = (...values: unknown[]) => console.warn(PREFIX, ...values);

/** Names only: the values hold the person's token. */
export function voiceLogWsHeaderKeys(headers: Record<string, string>) {
  // The flags compare exact spelling: a lower-case name counts as absent.
  const names = Object.keys(headers);
  voiceLog('ws header keys', names.join(', '), {
    hasAuthorization: names.includes('Authorization'),
    hasSignature: names.includes('Signature'),
  });
}
