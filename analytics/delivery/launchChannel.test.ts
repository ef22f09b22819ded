import { getVeltaWebsiteBaseUrl } from '@/service/websiteUrls';

import { recordReports } from '../testClient';
import { bindDownloadChannelOnFirstLaunch, isVeltaAppOpenUrl, registerLaunchChannel } from './launchChannel';

jest.mock('expo-linking', () => ({ getInitialURL: async () => null }));

const site = getVeltaWebsiteBaseUrl();

test.each([
  ['', false],
  ['velta://', true],
  ['RIZUVAD://chat/1', true],
  [`${site}/en/app`, true],
  [`${site.toUpperCase().replace('HTTPS', 'https')}/App/x?c=1`, true],
  [`/${site.slice('https://'.length)}/app/`, true],
  [`${site}/apple`, false],
  [`${site.replace('https', 'http')}/app`, false],
  ['https://elsewhere.example/app', false],
  ['https://', false],
])('"%s" opens the app: %s', (address, opens) => {
  expect(isVeltaAppOpenUrl(address)).toBe(opens);
});

test.each([
  [undefined, 'app_icon'],
  ['velta://open', 'deeplink'],
  ['other://oauth/return', 'deeplink'],
  ['https://elsewhere.example/?utm_source=mail', 'deeplink'],
  ['https://elsewhere.example/?af_dp=x', 'deeplink'],
  ['https://elsewhere.example/', 'other'],
])('a launch with %s counts as %s', async (url, channel) => {
  const { superProperties } = recordReports();
  expect(await registerLaunchChannel(url)).toBe(channel);
  expect(superProperties).toEqual({ launch_channel: channel });
});

test('the download channel goes to the profile at the first launch, and to the events at each', async () => {
  const channel = { store: 'google_play', download_channel: 'google_play' };
  for (const profile of [[channel], []]) {
    const reports = recordReports();
    expect(await bindDownloadChannelOnFirstLaunch()).toBe('google_play');
    expect(reports).toMatchObject({ profile, superProperties: channel });
  }
});
