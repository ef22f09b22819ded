import { setTimeout as sleep } from 'node:timers/promises';

import { expect, test } from './fixtures';
import type { Phone } from './Phone';

const PAGE = 'url=https%253A%252F%252Fstranger.example%252Flogin';
const FOREIGN_LINKS = [
  `velta:browser?${PAGE}`,
  `velta://:x/../browser?${PAGE}`,
  `https://other.example/browser?${PAGE}`,
  'rizuvad:me',
];

const rootScreens = (phone: Phone) => phone.shown('RNSScreenStack')[0]?.children.length;
const webPages = ({ device }: Phone) => device.views.all().flatMap(({ props }) => props.newSource?.uri ?? []);

async function follow(phone: Phone, link: string) {
  phone.openLink(link);
  await sleep(500); // What must not happen has no moment to wait for.
  await phone.until('a single screen', () => rootScreens(phone) === 1);
}

test('every link from outside leads to the one home', async ({ startPhone }) => {
  const phone = startPhone({ link: FOREIGN_LINKS[0] });
  await phone.type('chat-input', 'How is the market?');
  await phone.press('Send');
  await phone.see('Like');

  for (const link of ['velta://open', ...FOREIGN_LINKS]) {
    await follow(phone, link);
    await phone.seeNo('Like');
    await phone.see('Menu');
    expect(webPages(phone), link).toEqual([]);
  }
});

test('a link leaves the sign-in where it is, and stacks no second onboarding', async ({ startPhone }) => {
  const phone = startPhone({ signedIn: false });
  await phone.press('Get Started');
  await phone.type('Your email', 'newcomer@example.com');
  await follow(phone, 'velta://open');
  await phone.press('Continue');
  await phone.see('We sent a 6-digit code to newcomer@example.com');
  await follow(phone, 'velta://open');
  await phone.type('Enter verification code', '123456');
  await phone.seeNo('Enter verification code');
  await follow(phone, 'velta://open');
});
