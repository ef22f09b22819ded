import type { LoadAttributionKit } from './installAttribution';

export const loadAttributionKit: LoadAttributionKit = () => null;
