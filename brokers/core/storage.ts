import { textStore } from '@/platform/textStore';
import { parseJsonRecord } from '@/service/utils/unknownValues';

export interface BrokerStorage {
  getItem(key: string): string | null | undefined | Promise<string | null | undefined>;
  setItem(key: string, text: string): unknown;
}

let storage: BrokerStorage = textStore;

export const configureBrokerStorage = (next: BrokerStorage) => void (storage = next);

/** The stored fields over the defaults. Never rejects; what a stored field holds is for the caller to check. */
export async function readJson<Defaults extends object>(
  key: string,
  defaults: Defaults,
): Promise<Record<keyof Defaults, unknown>> {
  try {
    const stored = parseJsonRecord(await storage.getItem(key));
    return stored ? { ...defaults, ...stored } : defaults;
  } catch {
    return defaults;
  }
}

export async function writeJsonAsync(key: string, value: unknown): Promise<void> {
  try {
    await storage.setItem(key, JSON.stringify(value));
  } catch {
    // Nothing that the brokers store is needed to go on.
  }
}

export const writeJson = (key: string, value: unknown) => void writeJsonAsync(key, value);
