import { Linking } from 'react-native';

import { openLink } from './openLink';

test('opens web, mail, phone, store and trading-app addresses, and drops all others', () => {
  const open = jest.spyOn(Linking, 'openURL').mockRejectedValue(new Error('nothing opens it'));
  const opened = ['https://a.co', 'HTTP://a.co', 'mailto:a@b.co', 'tel:1', 'market://details', 'quintara://deposit'];
  const dropped = ['javascript:alert(1)', 'java\nscript:x', 'velta://oauth', 'rizuvad://x', 'file:///a', '/path', ''];
  [...opened, ...dropped].forEach(openLink);
  expect(open.mock.calls.map(([address]) => address)).toEqual(opened);
});
