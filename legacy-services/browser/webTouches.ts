/*
 * Remembers in the local storage how a visitor came to the site. A touch is worked out from the
 * referring page, and `captureWebAcqTouch` stores it as the first touch, the last or both. The
 * invite code is kept under its own key. Storage errors are swallowed, so reads then give empty
 * text and writes do nothing.
 */
import type { AcqTouch } from '@/analytics/acquisition';
import { parseJsonRecord } from '@/service/utils/unknownValues';
import { getVeltaWebsiteBaseUrl } from '@/service/websiteUrls';

import { makerPageUrl } from './makerAddresses';

export const VELTA_ACQ_FIRST_KEY = 'velta_acq_first';
export const VELTA_ACQ_LAST_KEY = 'velta_acq_last';
export const VELTA_INVITE_CODE_KEY = 'velta_invite_code';

const SEARCH_ENGINES = ['google', 'bing', 'yahoo', 'baidu', 'duckduckgo'];

/**
 * A missing or relative address makes `URL` throw and gives "".
 */
function hostOf(address: string | undefined) {
  try {
    return new URL(address ?? '').hostname.toLowerCase().replace(/^www\./, '');
  } catch {
    return '';
  }
}

/** The page that led here, unless it is one of our own. */
export function touchFromDocumentReferrer(): AcqTouch | undefined {
  const host = hostOf(globalThis.document?.referrer);
  const website = hostOf(getVeltaWebsiteBaseUrl());
  // The leading dot lets `app.velta.test` match `velta.test` but not `myvelta.test`.
  const isOurs = host === website || [website, hostOf(makerPageUrl('/'))].some((domain) => host.endsWith(`.${domain}`));
  if (!host || isOurs) return undefined;
  const engine = SEARCH_ENGINES.find((name) => host.includes(`${name}.`));
  return { source: engine ?? host, medium: engine ? 'organic' : 'referral', capturedAt: Date.now() };
}

function read(key: string): string {
  try {
    return window.localStorage.getItem(key) ?? '';
  } catch {
    return '';
  }
}

function write(key: string, text: string) {
  try {
    window.localStorage.setItem(key, text);
  } catch {
    // Without a storage the visit goes unattributed.
  }
}

export const getWebAcqFirst = (): AcqTouch | undefined => parseJsonRecord(read(VELTA_ACQ_FIRST_KEY));
export const getWebAcqLast = (): AcqTouch | undefined => parseJsonRecord(read(VELTA_ACQ_LAST_KEY));

/** The first touch is kept for good; each later one replaces the last. */
export function captureWebAcqTouch(touch?: AcqTouch | null) {
  const first = getWebAcqFirst();
  if (!touch) return { first, last: getWebAcqLast() };
  if (!first) write(VELTA_ACQ_FIRST_KEY, JSON.stringify(touch));
  write(VELTA_ACQ_LAST_KEY, JSON.stringify(touch));
  // The result comes from memory, so the caller has the touch even when the write failed.
  return { first: first ?? touch, last: touch };
}

/**
 * A blank code leaves the stored one as it is.
 */
export function persistWebInviteCode(code?: string | null) {
  if (code?.trim()) write(VELTA_INVITE_CODE_KEY, code.trim());
}

export const getWebInviteCode = () => read(VELTA_INVITE_CODE_KEY).trim();
