import type * as phone from './pageOrigin';

export const pageOrigin: typeof phone.pageOrigin = () => globalThis.location?.origin;
