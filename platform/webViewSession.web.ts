import type * as phone from './webViewSession';

// A browser keeps the data of other pages to itself.
export const CAN_CLEAR_WEB_VIEW_CACHE: typeof phone.CAN_CLEAR_WEB_VIEW_CACHE = false;
export const findWebViewSession: typeof phone.findWebViewSession = () => null;
