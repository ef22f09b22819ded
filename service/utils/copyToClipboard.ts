import { optionalModule } from '../optionalModule';

const clipboard = optionalModule(() => require('expo-clipboard') as typeof import('expo-clipboard'));

/** Whether the text is on the clipboard; a browser may refuse. */
export const copyToClipboard = async (text: string): Promise<boolean> =>
  (await clipboard()
    ?.setStringAsync(text)
    .catch(() => false)) ?? false;
