import { test } from './fixtures';

test('on home, the brief turns a page and an option of a skill starts a chat', async ({ startPhone, service }) => {
  // A single card stands still for the finger.
  const skill = { cardId: 'dca', title: 'Regular investing', options: [{ optionId: 'plan', title: 'Build a plan' }] };
  await service.next({ match: 'GET /bot/api/skill-cards', body: { code: 200, data: [skill] }, times: 0 });
  // Without a deck the brief is within reach.
  await service.next({ match: 'GET /bot/api/hot-card/recommendations', body: { code: 200, data: [] }, times: 0 });
  const phone = startPhone();
  await phone.see('1 / 3');
  await phone.press('Next brief');
  await phone.see('2 / 3');

  await phone.press('Regular investing');
  await phone.press('Build a plan');
  await phone.see('Like');
});

test('on home, the hot card in front starts a chat', async ({ startPhone }) => {
  const phone = startPhone();
  await phone.press(/^Data-center orders lift chipmakers\./);
  await phone.see(/^Give me a full breakdown of this trading hotspot: Data-center orders/);
  await phone.see('Like');
});
