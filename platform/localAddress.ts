const ON_THIS_MACHINE = /^https?:(?=\/\/(\w+@)?([^/?#:@]+\.)?localhost([:/?#]|$))/i;

// Loaded at first use, so that the rules around links also load in plain Node.
const isForLocalService = () =>
  Boolean((require('expo-constants') as typeof import('expo-constants')).default.expoConfig?.extra?.localService);

const withScheme = (scheme: string) => (address: string) =>
  ON_THIS_MACHINE.test(address) && isForLocalService() ? address.replace(ON_THIS_MACHINE, scheme) : address;

/**
 * The app accepts only https for outside pages, and the local service speaks plain http.
 * In a build for that service, https addresses of this machine therefore lead to http.
 */
export const localAddress = withScheme('http:');

/** The way back: such an address as the app knows it. */
export const appAddress = withScheme('https:');
