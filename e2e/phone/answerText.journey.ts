import { test } from './fixtures';

test('Chinese bold, a formula and a foreign picture show on the phone', async ({ startPhone, service }) => {
  const pieces = ['目标价**$1', '50**左右\n\n', '$$\\frac{100}{2\\times5}$$\n\n', '![Chart](https://evil.example/p)'];
  await service.next({ match: 'POST /bot/api/chats*', pieces });
  const phone = startPhone();
  await phone.type('chat-input', 'Hello');
  await phone.press('Send');
  await phone.see('目标价$150左右');
  await phone.see('100/(2×5)');
  await phone.see('evil.example');
});
