import { useEffect, useState } from 'react';

import { getActivityId, getDeviceId } from '@/service/browserCookies';
import { buildSetting } from '@/service/buildSettings';

import { getStoreADVParams } from './adSource';
import { ossFullUrl } from './makerAddresses';

export interface AppFlyerOptions {
  defaultDeeplink?: string;
  /** Whose app is downloaded: the maker's brokerage, or this product. */
  product?: 'quintara' | 'velta';
  oneLinkURL?: string;
  /** For visitors in mainland China. */
  oneLinkURLInChain?: string;
}

type ExtraParameters = Partial<Record<'afSub2' | 'afSub3' | 'afSub4' | 'afSub5' | 'ad', string>>;

/** What the attribution service's script, and a browser extension, leave on the page. */
interface AttributedPage {
  AF_SMART_SCRIPT?: {
    generateOneLinkURL(link: { oneLinkURL: string; afParameters: object }): { clickURL?: string } | null | undefined;
  };
  chrome?: { runtime?: { id?: string } };
}

const page = () => (typeof window === 'undefined' ? undefined : (window as AttributedPage));

const setting = (name: Parameters<typeof buildSetting>[0]) => buildSetting(name).trim();

// Builds without an address name a host that does not exist.
const unsetLink = (name: string) => `https://onelink.invalid/${name}`;

export const resolveVeltaApkOneLink = ({ oneLinkURL }: Pick<AppFlyerOptions, 'oneLinkURL'> = {}) =>
  oneLinkURL || setting('oneLinkApkUrl') || unsetLink('velta-apk');

function oneLinkAddress({ product, oneLinkURL, oneLinkURLInChain }: AppFlyerOptions, isInChina: boolean) {
  if (product === 'velta') {
    return oneLinkURL || oneLinkURLInChain || setting('oneLinkUrl') || setting('oneLinkChinaUrl') || unsetLink('velta');
  }
  return isInChina
    ? oneLinkURLInChain || setting('makerOneLinkChinaUrl') || unsetLink('quintara-china')
    : oneLinkURL || setting('makerOneLinkUrl') || unsetLink('quintara');
}

const asDefaults = (values: [name: string, value: string | undefined][]) =>
  Object.fromEntries(values.map(([name, defaultValue]) => [name, { defaultValue }]));

/** Gives the download link that carries the visitor's source, or "" when none can be made. */
const linkGenerator =
  (options: AppFlyerOptions) =>
  (
    isInChina = false,
    deepLink?: string,
    givenSource?: string,
    givenCampaign?: string,
    givenChannel?: string,
    extra: ExtraParameters = {},
    givenAddress?: string,
  ): string => {
    const script = page()?.AF_SMART_SCRIPT;
    if (!script) return '';
    const stored = getStoreADVParams();
    const mediaSource = givenSource || stored.mediaSource;
    if (!mediaSource) return '';
    const campaign = givenCampaign || stored.campaign || stored.campaignId || '';
    const channel = givenChannel || stored.channel || '';
    const always = { mediaSource, campaign, channel, afChannel: channel, afCampaign: campaign, afSub1: mediaSource };
    const whereKnown = {
      afSub2: getActivityId() || extra.afSub2,
      afSub3: getDeviceId() || extra.afSub3,
      afSub4: extra.afSub4,
      afSub5: extra.afSub5 || stored.inviteCode,
      ad: extra.ad || stored.content || stored.campaignId,
    };
    const link = script.generateOneLinkURL({
      oneLinkURL: givenAddress?.trim() || oneLinkAddress(options, isInChina),
      afParameters: {
        ...asDefaults([...Object.entries(always), ...Object.entries(whereKnown).filter(([, value]) => value)]),
        afCustom: [{ paramKey: 'af_ss_ui', defaultValue: 'true' }],
        deepLinkValue: { defaultValue: encodeURIComponent(deepLink || options.defaultDeeplink || '') },
      },
    });
    return link?.clickURL || '';
  };

/** Calls `onReady` once the script is on the page; gives what takes a script that it has added away again. */
function loadSmartScript(onReady: () => void) {
  if (page()?.chrome?.runtime?.id) return undefined;
  if (page()?.AF_SMART_SCRIPT) return onReady();
  const element = document.createElement('script');
  element.src = setting('oneLinkScriptUrl') || ossFullUrl('/onelink-smart-script.js');
  element.addEventListener('load', onReady);
  document.body.appendChild(element);
  return () => {
    element.removeEventListener('load', onReady);
    document.body.removeChild(element);
  };
}

/** Download links for a web page. A text stands for the default deep link. */
export function useAppFlyer(given: string | AppFlyerOptions = {}) {
  const [isReady, setReady] = useState(false);
  useEffect(() => loadSmartScript(() => setReady(true)), []);
  return { isReady, generateOnelinkUrl: linkGenerator(typeof given === 'string' ? { defaultDeeplink: given } : given) };
}
