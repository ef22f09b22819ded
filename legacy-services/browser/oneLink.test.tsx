/*
 * Follows a visitor from landing on a page to the download link. The landings store their query
 * values, the hook reads them back when a link is asked for, and a fake attribution script records
 * what it was given. Cookies live in a map, so values last from one landing to the next.
 */
import { renderHook } from '@testing-library/react-native';

import { setDeviceId } from '@/service/browserCookies';

import { getSensorPublicProfile, storeADVParams } from './adSource';
import { useAppFlyer } from './oneLink';

/**
 * Jest lifts `jest.mock` above the imports and lets its factory use outer variables only if their
 * names begin with `mock`.
 */
const mockCookies = new Map<string, string>();
jest.mock('js-cookie', () => ({
  get: (name: string) => mockCookies.get(name),
  set: (name: string, value: string) => mockCookies.set(name, value),
}));

function landOn(search: string) {
  Object.assign(window, { location: { search, hostname: 'www.velta.test', protocol: 'https:' } });
  return storeADVParams();
}

test("a download link carries what the visitor's landings have said", () => {
  const generateOneLinkURL = jest.fn(() => ({ clickURL: 'https://link.test/1' }));
  Object.assign(window, { AF_SMART_SCRIPT: { generateOneLinkURL } });
  const { result } = renderHook(() =>
    useAppFlyer({ product: 'velta', oneLinkURL: 'https://link.test', defaultDeeplink: 'a://b' }),
  );
  expect(result.current.isReady).toBe(true);
  expect(landOn('?utm_source=%20&other=1')).toBeUndefined();
  // The blank source has stored nothing, and without a media source no link is made.
  expect(result.current.generateOnelinkUrl()).toBe('');

  landOn('?pid=ads&utm_source=news&utm_campaignid=7&utm_campaign=spring');
  // This landing adds the invitation code and leaves the values of the earlier one in place.
  landOn('?c=K7Q2');
  setDeviceId('device-1');
  expect(getSensorPublicProfile()).toEqual({
    af_media_source: 'ads',
    af_af_channel: 'news',
    af_af_ad: '7',
    invitation_code: 'K7Q2',
  });
  // The device id from the cookies wins over the `afSub3` given here.
  expect(result.current.generateOnelinkUrl(true, '', '', '', '', { afSub3: 'given' })).toBe('https://link.test/1');
  expect(generateOneLinkURL).toHaveBeenCalledWith({
    oneLinkURL: 'https://link.test',
    afParameters: expect.objectContaining({
      mediaSource: { defaultValue: 'ads' },
      campaign: { defaultValue: '7' },
      afSub3: { defaultValue: 'device-1' },
      afSub5: { defaultValue: 'K7Q2' },
      deepLinkValue: { defaultValue: 'a%3A%2F%2Fb' },
    }),
  });
});
