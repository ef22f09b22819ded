import { AVATAR_CDN_BASE_URL, formatDisplayPhone, resolveUserAvatarDisplay } from './avatar';

test.each([
  ['https:/a.example/x.png', 'https://a.example/x.png'],
  ['http:/a.example/x.png', 'http://a.example/x.png'],
  ['//a.example/x.png', 'https://a.example/x.png'],
  [' https://a.example/x.png ', 'https://a.example/x.png'],
  ['/42/x.png', `${AVATAR_CDN_BASE_URL}/42/x.png`],
  ['42/x.png', `${AVATAR_CDN_BASE_URL}/42/x.png`],
  ['  ', undefined],
])('the avatar %j is found at %s', (avatar, imageUri) => {
  const display = resolveUserAvatarDisplay({ userId: '7', nickname: 'Ann', avatar: '', avatarUrl: avatar });
  expect(display).toMatchObject({ imageUri, useGenerated: !imageUri, initial: 'A' });
});

test('a person without a name has the initial of "Razeda" on the colour of the id', () => {
  const nameless = { imageUri: undefined, initial: 'R', backgroundColor: '#ff9b9b', useGenerated: true };
  expect(resolveUserAvatarDisplay({ userId: '7', nickname: '  ' })).toEqual(nameless);
  expect(resolveUserAvatarDisplay(null, 7)).toEqual(nameless);
});

test.each([
  ['00861234567', '+(86) 1234567'],
  ['+1 (234) 567', '+(1234) 567'],
  ['00001234', '+() 1234'],
  ['1234', '1234'],
  ['', ''],
])('the phone %j is shown as %j', (phone, shown) => expect(formatDisplayPhone(phone)).toBe(shown));
