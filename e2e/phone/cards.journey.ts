import { obstacle } from './device/reach';
import { SCREEN } from './device/screen';
import { expect, test } from './fixtures';

test('a person sees quotes and star traders, and confirms orders', async ({ startPhone }) => {
  const phone = startPhone();
  async function ask(question: string) {
    await phone.type('chat-input', question);
    await phone.press('Send');
  }

  await ask('quotes');
  await phone.see('+1.23%');
  await ask('trader');
  await phone.press('Follow');
  await phone.see('Following');
  await ask('orders');

  // The fade below the composer hides a button that lies there, and no press may reach it.
  const { views } = phone.device;
  const confirm = await phone.see('Confirm Orders (3)');
  const list = confirm.line.find(({ name }) => name === 'RCTScrollView')!;
  const centreOf = ({ x, y, width, height } = views.frame(confirm)) => ({ x: x + width / 2, y: y + height / 2 });
  const { y } = list.scroll;
  views.happenings.emit('command', list, 'scrollTo', [0, y + centreOf().y - (SCREEN.height - 10)]);
  expect(centreOf().y).toBe(SCREEN.height - 10);
  expect(obstacle(phone.device, confirm, centreOf())).toBeDefined();
  views.happenings.emit('command', list, 'scrollTo', [0, y]);

  await phone.press('Apple');
  await phone.press('Confirm Orders (2)');
  await phone.see('Filled');
});
