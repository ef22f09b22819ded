/*
 * Holds what the app plugs into the broker code: the service, the settings and the default for
 * hidden amounts. They are set at start-up and read at the time of use, so this module needs no
 * import of the app's own parts.
 */
import type { BrokerService } from './service';

/** The settings that the service keeps for the signed-in person. */
interface BrokerSettings {
  get(key: string): Promise<string | null | undefined>;
  set(key: string, value: string): Promise<unknown>;
}

let service: BrokerService | undefined;
let settings: BrokerSettings | undefined;
let hideAmountsDefault = false;

export const configureBrokerService = (next: BrokerService) => void (service = next);
export const configureBrokerSettings = (next: BrokerSettings) => void (settings = next);

export function configureBrokerDefaults({ hideAmounts }: { hideAmounts?: boolean }) {
  // Leaving the value out keeps the earlier default.
  hideAmountsDefault = hideAmounts ?? hideAmountsDefault;
}

/**
 * Throws when nothing is plugged in, unlike the settings, which may be missing and are then
 * undefined.
 */
export function brokerApi(): BrokerService {
  if (!service) throw new Error('broker service not configured: call configureBrokerService first');
  return service;
}

export const brokerSettings = () => settings;
export const hidesAmountsByDefault = () => hideAmountsDefault;
