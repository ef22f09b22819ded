// Filled by the screen on which a person links an account, once there is one.
export const hasQuintaraOAuthWebViewSession = (): boolean => false;
export const deliverQuintaraOAuthCallbackToWebViewSession = (_url: string): boolean => false;
