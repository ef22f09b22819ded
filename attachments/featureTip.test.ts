import { muteConsole } from '@/service/testConsole';

import {
  dismissAttachFeatureTip,
  isAttachFeatureTipDismissed,
  readAttachFeatureTipDismissed,
  setAttachmentFeatureTipStorage,
} from './featureTip';

function storeOnDevice(text: string | null, { answersLater = true } = {}) {
  const device = { text };
  setAttachmentFeatureTipStorage({
    getItem: () => (answersLater ? Promise.resolve(device.text) : device.text),
    setItem: (_key, value) => void (device.text = value),
    removeItem: () => {},
  });
  return device;
}

beforeEach(() => muteConsole());

test.each([
  ['{"7":true}', false, true, 1],
  ['{"7":true}', null, true, 0],
  ['{"7":true}', 'fails', true, 0],
  ['no JSON', true, true, 0],
  [null, false, false, 0],
] as const)('the device has %s and the account answers %s', async (text, onAccount, dismissed, writes) => {
  const device = storeOnDevice(text);
  const getDismissed = async () => (onAccount === 'fails' ? Promise.reject(new Error('offline')) : onAccount);
  const remote = { getDismissed, setDismissed: jest.fn() };
  expect(await readAttachFeatureTipDismissed('7', remote)).toBe(dismissed);
  expect(device.text).toBe(dismissed ? '{"7":true}' : null);
  expect(remote.setDismissed).toHaveBeenCalledTimes(writes);
});

test('a storage that answers at once is known at once, also in its wrapped form', () => {
  storeOnDevice('{"state":{"dismissedByUserId":{"7":true}}}', { answersLater: false });
  expect(isAttachFeatureTipDismissed('7')).toBe(true);
});

test('a dismissal before the first read keeps those of other people', async () => {
  const device = storeOnDevice('{"7":true}');
  dismissAttachFeatureTip('8');
  expect(isAttachFeatureTipDismissed('8')).toBe(true);
  await readAttachFeatureTipDismissed('8');
  expect(device.text).toBe('{"7":true,"8":true}');
});
