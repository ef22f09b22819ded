import type { LoadFirebaseKit } from './firebase';

export const loadFirebaseKit: LoadFirebaseKit = () => null;
