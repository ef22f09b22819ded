import type * as Phone from './nativeDriver';

export const HAS_NATIVE_DRIVER: typeof Phone.HAS_NATIVE_DRIVER = false;
