import { KEYBOARD_HEIGHT } from './device/screen';
import { expect, test } from './fixtures';

test('the country list makes room for the keyboard, and back closes it alone', async ({ startPhone }) => {
  const phone = startPhone({ signedIn: false });
  await phone.press('Get Started');
  await phone.press('Phone');
  await phone.press('+1');
  await phone.see('Search');
  const roomBelowList = () => phone.shown('RCTScrollView').at(-1)?.children[0]?.props.paddingBottom;
  await expect.poll(roomBelowList).toBeGreaterThan(KEYBOARD_HEIGHT);

  await phone.back();
  await phone.seeNo('Search');
  await phone.see('+1');

  await phone.back();
  await phone.see('Get Started');
});

test('back closes the menu of a history row, of a message or of attachments, and nothing else', async ({
  startPhone,
}) => {
  const phone = startPhone();
  await phone.press('Menu');
  await phone.longPress('Gold this week');
  await phone.see('Rename');
  await phone.back();
  await phone.seeNo('Rename');

  await phone.press('Gold this week');
  await phone.see('Why is gold rising?');
  // Until then the list is moved to its end, which takes the touch away.
  await phone.seeNo('Loading');
  await phone.longPress('Why is gold rising?');
  await phone.see('复制');
  await phone.back();
  await phone.seeNo('复制');
  await phone.press('添加附件');
  await phone.see('Camera');
  await phone.back();
  await phone.see('Why is gold rising?');
  expect(phone.calls('DeviceEventManager.invokeDefaultBackPressHandler')).toEqual([]);
});
