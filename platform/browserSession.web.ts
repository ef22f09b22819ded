import type { BrowserSession, BrowserSessionResult, LoadBrowserSession } from './browserSession';
import { localAddress } from './localAddress';

const CLOSED_CHECK_MS = 250;
const POPUP = 'popup,width=500,height=650';

/** The return address in a message of the popup's last page. */
function returnAddress(data: unknown): string | null {
  if (typeof data !== 'object' || data === null) return null;
  const { type, url } = data as { type?: unknown; url?: unknown };
  return type === 'velta-browser-return' && typeof url === 'string' ? url : null;
}

let open = false;

const browserSession: BrowserSession = {
  openAuthSessionAsync: (address, returnUrl) =>
    new Promise<BrowserSessionResult>((resolve, reject) => {
      if (open) throw new Error('a browser session is open already');
      if (!/^https?:/i.test(address)) throw new Error('only web pages open in a browser session');
      const popup = window.open(localAddress(address), '_blank', POPUP);
      if (!popup) throw new Error('the browser did not let the window open');
      open = true;

      const end = (result: BrowserSessionResult) => {
        open = false;
        clearInterval(closedCheck);
        window.removeEventListener('message', receive);
        popup.close();
        resolve(result);
      };
      const receive = (event: MessageEvent<unknown>) => {
        const url = event.source === popup ? returnAddress(event.data) : null;
        if (returnUrl !== undefined && url?.startsWith(returnUrl)) end({ type: 'success', url });
      };
      const closedCheck = setInterval(() => {
        if (popup.closed) end({ type: 'cancel' });
      }, CLOSED_CHECK_MS);
      window.addEventListener('message', receive);
    }),
  maybeCompleteAuthSession: () => undefined,
};

export const loadBrowserSession: LoadBrowserSession = () => browserSession;
