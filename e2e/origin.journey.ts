import { expect, leaveApp, test } from './fixtures';
import { button } from './steps';

test.use({ signedIn: false });

test('the install and the first start are reported once', async ({ page, service }) => {
  await page.goto('/');
  await expect.poll(() => service.reported('app_first_open')).toHaveLength(1);
  await page.reload();
  await button(page, 'Get Started').click();
  await expect(page.getByRole('textbox', { name: 'Your email' })).toBeFocused();
  await leaveApp(page);

  const installs = await service.reported('app_install');
  expect(installs).toMatchObject([{ download_channel: 'google_play', af_sub3: expect.any(String) }]);
  expect(await service.reported('app_first_open')).toMatchObject([{ device_id: installs[0]?.af_sub3 }]);
});

test('an invited person is tied to the invitation, and does not wait for the collector', async ({ page, service }) => {
  let openCollector!: () => void;
  const collectorOpen = new Promise<void>((resolve) => (openCollector = resolve));
  await page.route(/\/sa\?/, (route) => collectorOpen.then(() => route.continue()));

  await page.goto('/?c=K7Q2');
  await button(page, 'Get Started').click();
  await page.getByRole('textbox', { name: 'Your email' }).fill('newcomer@example.com');
  await button(page, 'Continue').click();
  await page.getByRole('textbox', { name: 'Enter verification code' }).fill('123456');
  await expect(page).toHaveURL(/\/onboarding$/);
  expect(await service.received('POST /account/api/users/accounts')).toMatchObject([
    { body: { activity: { invitationCode: 'K7Q2' } } },
  ]);

  openCollector();
  await expect
    .poll(() => service.reported('login_userSource'))
    .toMatchObject([{ source_id: 'user_share', source_name: 'referral', invite_code: 'K7Q2' }]);
  const reports = await service.reports();
  expect(reports.filter(({ properties }) => 'invitation_code' in properties)).toMatchObject([
    { type: 'profile_set_once', properties: { invitation_code: 'K7Q2' } },
  ]);
  expect(JSON.stringify(reports)).not.toContain('newcomer');
});
