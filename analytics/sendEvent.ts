import type { EventProperties } from './delivery/collectorClient';
import { log2sensors } from './delivery/sensorsClient';
import type { VeltaEventName } from './schema';
import { buildCommonProps, getAuthState } from './session';

/** A property that its sender has no value for is no part of the event. */
const withoutAbsent = (properties: object): EventProperties =>
  Object.fromEntries(Object.entries(properties).filter(([, value]) => value !== undefined && value !== null));

/** An older event, with nothing but its own properties. */
export const sendPlain = (event: string, properties: object = {}) => log2sensors(event, withoutAbsent(properties));

/** An event of the shared schema. Its own properties win over the common ones. */
export const sendSchema = (event: string, properties: object = {}) =>
  log2sensors(event, { ...buildCommonProps(), ...withoutAbsent(properties) });

export const sendSchemaWithAuthState = (event: string, properties: object) =>
  sendSchema(event, { ...properties, auth_state: getAuthState() });

export type Tracker<Properties extends object> = (properties: Properties) => void;

export const signalTracker = (event: string) => () => sendPlain(event);

export const plainTracker =
  <Properties extends object>(event: string): Tracker<Properties> =>
  (properties) =>
    sendPlain(event, properties);

export const schemaTracker =
  <Properties extends object>(event: VeltaEventName): Tracker<Properties> =>
  (properties) =>
    sendSchema(event, properties);
