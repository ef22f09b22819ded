import type { LoadFacebookKit } from './facebookEvents';

export const loadFacebookKit: LoadFacebookKit = () => null;
