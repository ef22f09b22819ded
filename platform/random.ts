// Loaded at first use, so that modules which need random values only now and then also load in plain Node.
const expoCrypto = () => require('expo-crypto') as typeof import('expo-crypto');

export function randomBytes(length: number): Uint8Array {
  return globalThis.crypto
    ? globalThis.crypto.getRandomValues(new Uint8Array(length))
    : expoCrypto().getRandomBytes(length);
}

/** A version-4 UUID in lower case. */
export function randomUuid(): string {
  // A browser offers randomUUID on https and localhost only, the phone's engine not at all.
  if (globalThis.crypto?.randomUUID) return globalThis.crypto.randomUUID();
  if (!globalThis.crypto) return expoCrypto().randomUUID().toLowerCase();
  const bytes = randomBytes(16);
  bytes[6] = (bytes[6]! & 0x0f) | 0x40;
  bytes[8] = (bytes[8]! & 0x3f) | 0x80;
  const hex = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
  return hex.replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, '$1-$2-$3-$4-$5');
}
