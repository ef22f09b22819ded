import { test } from './fixtures';

test('a person sees a chart in its card and on the full screen, and a portfolio', async ({ startPhone }) => {
  const phone = startPhone();
  async function ask(question: string) {
    await phone.type('chat-input', question);
    await phone.press('Send');
  }
  // The shapes of a drawing have no layout, so they do not count as shown.
  const seeDrawn = (label: string, times: number) =>
    phone.until(
      `"${label}" in ${times} drawings`,
      () => phone.device.views.all().filter(({ props }) => props.content === label).length === times,
    );

  await ask('chart');
  await seeDrawn('$400B', 1);
  await phone.see('Like');
  await phone.press('Margins');
  // The new chart's height moves the list, which would take the next touch away.
  await seeDrawn('40%', 1);
  await phone.press('Expand chart');
  await seeDrawn('40%', 2);
  await phone.back();
  await seeDrawn('40%', 1);

  await ask('portfolio');
  await phone.see('+12.34%');
});
