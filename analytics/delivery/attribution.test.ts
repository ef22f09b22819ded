import { getVeltaWebsiteBaseUrl } from '@/service/websiteUrls';

import { isVeltaAppOpenUrl } from './attribution';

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
