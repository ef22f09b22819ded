/*
 * Checks which usage reports reach the service after a person has asked, ordered, linked or
 * pressed something. The reports are read back from the test service, and each test leaves the app
 * before it reads them. Answers are awaited by their Like button, so a turn is over before the
 * next one starts.
 */
import { expect, leaveApp, test } from './fixtures';
import { ask, button, shown } from './steps';

test('two questions and their answers count as one conversation', async ({ page, service }) => {
  await page.goto('/');
  await expect(button(page, 'Menu')).toBeVisible({ timeout: 30_000 });
  await ask(page, 'hello');
  await expect(button(page, 'Like')).toHaveCount(1);
  await ask(page, 'And bonds?');
  await expect(button(page, 'Like')).toHaveCount(2);

  const chatId = page.url().split('/').pop();
  await leaveApp(page);
  const common = { input_method: 'keyboard', auth_state: 'logged_in' };
  // The first question goes out before the chat has its final id, so it carries a draft one; the
  // second has the id from the address.
  expect(await service.reported('query_submit')).toEqual([
    expect.objectContaining({ ...common, turn_index: 1, conversation_id: expect.stringMatching(/^draft-/) }),
    expect.objectContaining({ ...common, turn_index: 2, conversation_id: chatId }),
  ]);
  // By the time the first answer is complete the final id is known, so both responses carry it.
  const answered = { status: 'success', latency_ms: expect.any(Number), conversation_id: chatId };
  expect(await service.reported('query_response')).toMatchObject([
    { ...answered, turn_index: 1 },
    { ...answered, turn_index: 2 },
  ]);
  expect(await service.reported('activation_complete')).toHaveLength(1);
  expect((await service.reported('page_view'))[0]).toMatchObject({ page_id: 'app_home' });

  const events = (await service.reports()).filter(({ event }) => event);
  // Submits and responses must alternate. The checks above look at one event name at a time, so a
  // wrong order between the two would go unseen there.
  const turnEvents = events.map(({ event }) => event).filter((event) => event?.startsWith('query_'));
  expect(turnEvents).toEqual(['query_submit', 'query_response', 'query_submit', 'query_response']);
  for (const { properties } of events) expect(properties).toMatchObject({ src_bs_id: 2, client: 'derized_uzivar' });
  expect(JSON.stringify(events)).not.toContain('user@example.com');
});

test('a confirmed order is reported, and its filling only once', async ({ page, service }) => {
  await page.goto('/chat');
  await ask(page, 'order');
  await expect(button(page, 'Like')).toBeVisible();
  await button(page, /^Confirm/).click();
  await expect(shown(page, 'Filled')).toBeVisible();
  // Confirming sends a second question, so a second answer follows, and the report of that
  // question stands at index 1.
  await expect(button(page, 'Like')).toHaveCount(2);
  await leaveApp(page);
  expect(await service.reported('velta_order_submit')).toMatchObject([{ symbols: ['AAPL'], order_count: 1 }]);
  expect((await service.reported('query_submit'))[1]).toMatchObject({ query_type: 'order_confirm' });

  // The reload shows the filled order again; the single entry expected below means that it wasn't
  // reported twice.
  await page.reload();
  await expect(shown(page, 'Filled')).toBeVisible();
  await leaveApp(page);
  expect(await service.reported('velta_order_success')).toMatchObject([{ order_id: '1001' }]);
});

test('a link during which the app was ended is reported as given up', async ({ page, service }) => {
  await page.goto('/chat');
  await ask(page, 'link');
  await expect(button(page, 'Like')).toBeVisible();
  await button(page, /Enable$/).click();
  await expect(page.locator('iframe:visible')).toBeVisible();

  // Loading the page anew ends the app in the middle of the link, and the result is reported after
  // this next start.
  await page.goto('/');
  await expect(button(page, 'Menu')).toBeVisible();
  await leaveApp(page);
  expect(await service.reported('qv_bind_result')).toMatchObject([{ status: 'cancel' }]);
});

test('a button is reported only on the pages that know it', async ({ page, service }) => {
  await page.goto('/chat');
  await button(page, 'Home').click({ timeout: 30_000 });
  await expect(page).toHaveURL(/\/home$/);
  await ask(page, 'hello');
  await expect(button(page, 'Like')).toBeVisible();
  await button(page, 'Home').click();
  await expect(page).toHaveURL(/\/home$/);

  await leaveApp(page);
  const pressed = (await service.reported('cta_click')).map(({ btn_name }) => btn_name);
  // Home was pressed twice, but only one of the presses may be in the reports.
  expect(pressed.filter((name) => name === 'btn_back_home')).toHaveLength(1);
});

test('a collector that refuses loses nothing and shows nothing', async ({ page, service }) => {
  const refused = 2;
  await service.next({ match: 'POST /sa', times: refused, status: 503 });
  await page.goto('/chat');
  await button(page, 'Home').click({ timeout: 30_000 });
  await expect(page).toHaveURL(/\/home$/);
  // Runs from 0 to 2, which makes three departures for two refusals, so a delivery can still
  // succeed.
  for (let attempt = 0; attempt <= refused; attempt++) await leaveApp(page);

  const batches = (await service.received('POST /sa')).map(({ body }) =>
    body.events.map((event: unknown) => JSON.stringify(event)),
  );
  expect(batches.length).toBeGreaterThan(refused);
  // The first two batches were refused. Their events have to come again in later ones, and the set
  // shows that none of them arrives twice.
  const arrived = batches.slice(refused).flat();
  expect(arrived).toEqual(expect.arrayContaining(batches.slice(0, refused).flat()));
  expect(new Set(arrived).size).toBe(arrived.length);
  await expect(page.getByText(/error|unstable/i)).toHaveCount(0);
});
