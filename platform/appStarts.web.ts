import type * as phone from './appStarts';

/** A page holds one app. */
export const endOldAppFirst: typeof phone.endOldAppFirst = () => {};
