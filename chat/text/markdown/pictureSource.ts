import { localServiceOrigin } from '@/service/buildSettings';
import { isListedHost } from '@/service/listedHosts';
import { isWebAddress } from '@/shell/webview/webAddress';

interface PictureSource {
  /** The address as it was understood here, so that the loader cannot read another host from it. */
  address: string;
  host: string;
  isTrusted: boolean;
}

/**
 * Where a picture of a message comes from; nothing for what is no web address. A page that the assistant has read can
 * put a person's holdings into such an address, so only trusted hosts are asked without a press.
 */
export function pictureSource(url: string): PictureSource | undefined {
  if (!isWebAddress(url)) return undefined;
  try {
    const { href, hostname, origin } = new URL(url);
    const isTrusted = isListedHost('imageDomains', hostname) || origin === localServiceOrigin();
    return { address: href, host: hostname, isTrusted };
  } catch {
    return undefined;
  }
}
