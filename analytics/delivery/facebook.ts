// The social network's kit is not connected yet.

export const logFacebookCompleteRegistration: (method?: string) => void = () => {};

export function useFacebookInit() {}
