/*
 * Checks that a picture from another host stays a button until it is pressed, while one from the
 * app's own origin loads at once.
 */
import { expect, test } from './fixtures';
import { ask, button, composer, QUESTION } from './steps';

test('a foreign picture is not asked for until it is pressed', async ({ page, service }) => {
  const asked: string[] = [];
  await page.route('https://evil.example/**', (route) => {
    asked.push(route.request().url());
    return route.fulfill({ contentType: 'image/svg+xml', body: '<svg xmlns="http://www.w3.org/2000/svg"/>' });
  });
  await page.goto('/chat');
  await expect(composer(page)).toBeVisible({ timeout: 30_000 });
  const own = new URL('/images/velta.png?own', page.url()).href;
  const foreign = 'https://evil.example/p?holdings=AAPL:100';
  await service.next({
    match: QUESTION,
    pieces: [`![Chart](${foreign})\n\n`, `![Logo](${own})\n\n`, '**结论：**苹果'],
  });
  // Waiting starts before the question is asked, or a quick request could be missed.
  const ownRequest = page.waitForRequest(own);
  await ask(page, '<AAPL> or <b>?');

  await ownRequest;
  await expect(button(page, 'Like')).toBeVisible();
  // Standard Markdown wouldn't close the bold here, as the asterisks stand between punctuation and
  // a letter; the text must still show none.
  await expect(page.getByText('结论：苹果')).toBeVisible();
  await expect(button(page, 'Chart')).toContainText('evil.example');
  expect(asked).toEqual([]);
  await button(page, 'Chart').click();
  await expect.poll(() => asked).toContain(foreign);
});
