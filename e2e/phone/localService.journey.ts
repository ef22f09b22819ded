import { expect, test } from './fixtures';

test('a debug build calls the local service, not Metro', async ({ startPhone }) => {
  const phone = startPhone({ signedIn: false, metro: 'http://localhost:1' });
  await phone.press('Get Started');
  await phone.type('Your email', 'user@example.com');
  await phone.press('Continue');
  await phone.see('Enter verification code');
});

test('the privacy policy loads, and stays readable when it changes its address', async ({ startPhone, service }) => {
  await service.reset({ settings: { 'velta.privacy.policy.agree': null } });
  const phone = startPhone();
  await phone.type('chat-input', 'Hello');
  await phone.press('Send');
  const page = await phone.until('the policy', () =>
    phone.shown('RNCWebView').find(({ props }) => props.newSource.uri),
  );
  const url = page.props.newSource.uri;
  expect(url).toMatch(/^http:\/\/site\.localhost:\d+\/policy\/privacy/);
  await phone.seeNo('Loading');

  phone.device.views.emit(page, 'LoadingStart', { url, loading: false });
  await phone.press(/^I have fully read/);
  expect(phone.texts()).not.toContain('Loading');
});
