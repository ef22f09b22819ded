import { setStringAsync } from 'expo-clipboard';

/** Whether the text is on the clipboard; a browser may refuse. */
export const copyToClipboard = (text: string): Promise<boolean> => setStringAsync(text).catch(() => false);
