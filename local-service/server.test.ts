/*
 * Drives the service over real HTTP and WebSocket connections and checks what a client would see:
 * signatures, queued rules, streamed answers, paging and the hand-over to a development server.
 * The tests share one service, and a reset before each test gives it fresh data. They prepare it
 * through `control`, call it through `signed`, `read` and `ask`, and take streams apart with
 * `eventsOf`. Rules are used up call by call, so the order of the awaited calls is part of what is
 * tested.
 */
import { createServer, request } from 'node:http';
import type { AddressInfo } from 'node:net';

import { WebSocket, WebSocketServer } from 'ws';

import type { Block } from './areas/chat/chatData';
import type { StreamEvent } from './areas/chat/liveAnswers';
import { type LocalService, startLocalService } from './server';
import { expectedSignature } from './signature';

/**
 * `data` is loose so that tests can reach into different replies without casts. `_meta` matters to
 * the paging test only, where a null cursor marks the last page.
 */
interface Envelope {
  code: number;
  data: any;
  _meta: { next_cursor: string | null };
}

const CLIENT = { appid: '2', appversion: '1.4.0', deviceid: 'aB3_dE6-gH9jK2mN5pQ8r', language: 'en', osversion: '35' };
/**
 * The literal signatures in the first test are sent together with these values, so a change here
 * can make them invalid.
 */
const HEADERS = { ...CLIENT, platformtype: '2', region: 'CN' };
const CHATS = '/bot/api/chats';

let service: LocalService;
// Started without a port, so it takes any free one and does not collide with a service that is
// already running.
beforeAll(async () => (service = await startLocalService()));
afterAll(() => service.close());
// Also drops rules that a test left in the queue, such as one with `times: 0`, which would
// otherwise answer the next test.
beforeEach(() => control('reset', {}));
afterEach(() => jest.restoreAllMocks());

/**
 * Goes out unsigned, and a refusal does not throw: the caller has to look at the status if it
 * matters.
 */
function control(name: string, body: unknown) {
  return fetch(`${service.url}/_local/${name}`, { method: 'POST', body: JSON.stringify(body) });
}

/** A call of user 42, signed as the app signs it. */
function signed(method: string, path: string, body?: unknown) {
  const text = body === undefined ? undefined : JSON.stringify(body);
  const headers: Record<string, string> = { ...HEADERS, authorization: 'Bearer token-42' };
  headers.signature = expectedSignature(method, service.url + path, headers, text ?? '');
  return fetch(service.url + path, { method, headers, body: text });
}

/**
 * Does not check the status, so a refused call shows up as an envelope with unexpected content.
 */
const read = async (path: string) => (await (await signed('GET', path)).json()) as Envelope;

/**
 * With the default path the question opens a new chat; with a chat's `/blocks` path it continues
 * that chat. It resolves when the headers arrive, so a test that needs the finished answer must
 * also await `text()`.
 */
const ask = (message: string, path = CHATS, more = {}) => signed('POST', path, { message, ...more });

/**
 * Events are separated by a blank line, and `slice(6)` cuts off `data: `. The closing `data:
 * [DONE]` does not start with a brace and is left out, so the last entry is the last real event.
 */
const eventsOf = (text: string) =>
  text
    .split('\n\n')
    .flatMap((event) => (event.startsWith('data: {') ? [JSON.parse(event.slice(6)) as StreamEvent] : []));

test.each([
  [
    'GET',
    '/configuration/api/settings',
    {},
    undefined,
    'RZYZcrc0YhRwIOKzL8MHLm2TTJijKuApR03ESXqoepSw/0N7H+g9iyejt7nRYKDEiP/wT6DFbKYZP/kkj/yORg==',
  ],
  [
    'PATCH',
    '/bot/api/chats/65f0c1a2b3c4d5e6f7a8b9c0/pin',
    { authorization: 'Bearer token-42' },
    '{"isPinned":true}',
    'ogKlA44yPADTCw32GH6ozfvm/cKqfXtcl1/8xqxQ9XBQM9di5zSYuIf94C3G96ftoVt1YBoPNiY1gaXXsmZitw==',
  ],
])('accepts the signature of %s %s and refuses any other', async (method, path, signedIn, body, signature) => {
  // The second row pins this very chat, so it has to exist for the call to end with 200.
  await control('reset', { chats: [{ chatId: '65f0c1a2b3c4d5e6f7a8b9c0', title: 'Gold', messages: ['Why?', 'So.'] }] });
  // `fetch` would name the real port as the host.
  const send = (value: string) =>
    new Promise((resolve) => {
      const headers = { ...HEADERS, host: 'localhost:8080', signature: value, ...signedIn };
      request(service.url + path, { method, headers }, ({ statusCode }) => resolve(statusCode)).end(body);
    });
  // Silences the warning and records it: an accepted signature must not cause one, a refused one
  // must.
  const complaint = jest.spyOn(console, 'warn').mockImplementation();
  expect(await send(signature)).toBe(200);
  expect(complaint).not.toHaveBeenCalled();
  // Base64 is case-sensitive, so the lower-case form is a different signature.
  expect(await send(signature.toLowerCase())).toBe(403);
  expect(complaint).toHaveBeenCalled();
});

test('answers as the rules say, in their order, and then as usual', async () => {
  const path = '/configuration/api/settings';
  // One call at a time, because each takes a use from the queue; parallel calls would make the
  // order of the statuses uncertain.
  const statuses = async (count: number) => {
    const seen: number[] = [];
    while (seen.length < count) seen.push((await signed('GET', path)).status);
    return seen;
  };
  await control('next', { match: `GET ${path}`, status: 503, times: 2 });
  // Both rules fit the path. The earlier one serves its two uses first, then this one its single
  // default use, and the fourth call finds no rule: 503, 503, 500, 200.
  await control('next', { match: 'GET /configuration/*', status: 500, body: { code: 503 } });
  expect(await statuses(4)).toEqual([503, 503, 500, 200]);

  await control('next', { match: '*', times: 0, status: 401 });
  expect(await statuses(2)).toEqual([401, 401]);
  // "*" covers signed calls only, so this unsigned one still succeeds while the 401 rule holds.
  expect((await fetch(service.url, { method: 'HEAD' })).status).toBe(200);

  // A rule with a limited number of uses goes before an endless one, so this call is cut although
  // the 401 rule was queued earlier.
  await control('next', { match: `GET ${path}`, drop: true });
  await expect(signed('GET', path)).rejects.toThrow();

  // The reset ends the 401 rule too. The given setting is added to the one that is there from the
  // start, as the two entries below show.
  await control('reset', { settings: { 'velta.pro.visible': 'true' } });
  expect((await read('/configuration/api/users/42/settings')).data).toEqual([
    { key: 'velta.privacy.policy.agree', value: 'true' },
    { key: 'velta.pro.visible', value: 'true' },
  ]);
  // A misspelt field is refused, so a typing error in a test's setup does not pass unnoticed.
  expect((await control('reset', { setings: {} })).status).toBe(400);
});

test.each([{ drop: true }, { status: 504 }])('carries a call out although its reply is lost: %j', async (loss) => {
  await control('reset', { chats: [{ chatId: 'c1', title: 'Gold', messages: ['Why?', 'So.'] }] });
  // A reply counts as lost if the call or the reading of its body fails, if the body is empty, or
  // if the status is an error. That covers both the cut connection and the 504.
  const isLost = (call: Promise<Response>) =>
    call.then(async (reply) => !(await reply.text()) || !reply.ok).catch(() => true);
  const lose = (match: string, more = {}) => control('next', { match, takesEffect: true, ...loss, ...more });
  await lose(`PATCH ${CHATS}/c1/title`);
  expect(await isLost(signed('PATCH', `${CHATS}/c1/title`, { overview: 'Silver' }))).toBe(true);
  await lose(`POST ${CHATS}/c1/blocks`, { pieces: ['Order ', 'placed.'] });
  expect(await isLost(ask('Confirm', `${CHATS}/c1/blocks`))).toBe(true);

  const chat = async () => (await read(`${CHATS}/c1`)).data;
  // The arrays must have equal length, so this also proves that exactly one question and one
  // answer joined the two stored messages.
  expect(await chat()).toMatchObject({ overview: 'Silver', blocks: [{}, {}, { message: 'Confirm' }, {}] });
  // The lost reply cannot tell when the answer is complete, so the chat is read again until its
  // last block stops running.
  while ((await chat()).blocks.at(-1).status === 'running') await new Promise((resolve) => setTimeout(resolve, 20));
  expect((await chat()).blocks.at(-1).message).toBe('Order placed.');
});

describe('answers', () => {
  const lastBlock = async (chatId: unknown) => (await read(`${CHATS}/${chatId}`)).data.blocks.at(-1) as Block;

  test('arrive in pieces that make up the stored text', async () => {
    const text = await (await ask('How is the market?')).text();
    expect(text.endsWith('\n\ndata: [DONE]\n\n')).toBe(true);
    const events = eventsOf(text);
    expect(events[0]).toMatchObject({
      chatId: expect.stringMatching(/^[0-9a-f]{24}$/),
      role: 'assistant',
      status: 'running',
    });
    // Events without a delta count as empty text. The joined pieces must equal both the final
    // event's message and the stored block.
    const message = events.map(({ deltaMessage = '' }) => deltaMessage).join('');
    expect(events.at(-1)).toMatchObject({ status: 'final', message });
    expect(await lastBlock(events[0]?.chatId)).toMatchObject({ status: 'final', message });
    // Index 1, because a pinned chat holds the first place; the history test below checks that.
    expect((await read(CHATS)).data[1]).toMatchObject({ overview: 'How is the market?' });
  });

  test('survive a cut connection', async () => {
    const reply = await ask('drop');
    // Kept outside the reader, so that the pieces that came before the cut are still there once
    // reading has failed.
    const chunks: string[] = [];
    const reading = async () => {
      for await (const chunk of reply.body as unknown as AsyncIterable<Uint8Array>)
        chunks.push(Buffer.from(chunk).toString());
    };
    await expect(reading()).rejects.toThrow();
    const events = eventsOf(chunks.join(''));
    const seen = events.map(({ deltaMessage = '' }) => deltaMessage).join('');
    const { status, message } = await lastBlock(events[0]?.chatId);
    expect(status).toBe('final');
    // The client saw a beginning, the service stored more: the answer was completed although
    // nobody was receiving it any longer.
    expect(message.startsWith(seen)).toBe(true);
    expect(message.length).toBeGreaterThan(seen.length);
  });

  test('show the orders that were confirmed, and no others', async () => {
    // Each answer is read to its end before the next question, since a chat with a running answer
    // refuses another one.
    const [{ chatId } = {}] = eventsOf(await (await ask('orders')).text());
    // An unrelated question in between, so the confirmation has to find the orders in an earlier
    // answer and not in the latest one.
    await (await ask('How is the market?', `${CHATS}/${chatId}/blocks`)).text();
    await (await ask('Confirm orders #2, #3', `${CHATS}/${chatId}/blocks`)).text();
    const ids = [...(await lastBlock(chatId)).message.matchAll(/"orderId":"(\d+)"/g)].map(([, id]) => id);
    const placed = await Promise.all(ids.map((id) => read(`/bot/portfolio/api/orders/${id}`)));
    expect(placed.map(({ data }) => [data.symbol, data.filledQuantity])).toEqual([
      ['MSFT', 1],
      ['TSLA', 5],
    ]);
  });

  test('give a chat its title in plain words', async () => {
    // The title keeps only the link's label: the words before it, the address and the backslashes
    // all go.
    await (await ask('Explain this: [Gold \\(again\\)](velta://news?id=1)')).text();
    expect((await read(CHATS)).data[1]).toMatchObject({ overview: 'Gold (again)' });
  });

  test('keep the next question out, are read on elsewhere, and end when they are aborted', async () => {
    // The long gap keeps the answer running for the whole test. The pattern has no "*", so it fits
    // the opening of a chat but not the later questions under `/blocks`.
    await control('next', { match: `POST ${CHATS}`, pieces: ['One', ' two', ' three'], gapMs: 60_000 });
    const first = await ask('Count');
    const [, newest] = (await read(CHATS)).data;
    const { chatId, blocks } = (await read(`${CHATS}/${newest.chatId}`)).data;
    const path = `${CHATS}/${chatId}/blocks`;
    expect(eventsOf(await (await ask('Too early', path)).text())).toEqual([{ errorCode: 'PRO_BUSY' }]);

    const answer = `${path}/${blocks.at(-1).blockId}`;
    // A second reader of the same answer. Its body is read only after the abort, because until
    // then the stream stays open.
    const resumed = await signed('GET', `${answer}/stream`);
    expect((await signed('POST', `${answer}/abort`)).status).toBe(200);
    // Nothing is running any more, so a second abort conflicts with the state of the answer.
    expect((await signed('POST', `${answer}/abort`)).status).toBe(409);
    expect(eventsOf(await resumed.text())).toMatchObject([{ status: 'running', message: '' }, { status: 'aborted' }]);
    expect(eventsOf(await first.text()).at(-1)).toMatchObject({ status: 'aborted' });

    const replaceBlockId = blocks.at(-1).blockId;
    await (await ask('Again', path, { replaceBlockId })).text();
    const messages = (await read(`${CHATS}/${chatId}`)).data.blocks.map(({ message }: Block) => message);
    // Two messages remain: replacing the answer took the old question with it, and the question
    // that came too early left no block behind.
    expect(messages).toEqual(['Again', expect.stringContaining('**')]);
  });
});

test('history and search go on with the next page, and hits name blocks that exist', async () => {
  const all = async (path: string) => {
    const pages: Envelope[] = [];
    // Each further cursor comes from the page before, and null ends the walk. The path must
    // already have a query, because the cursor is appended with `&`.
    for (let cursor: string | null = ''; cursor !== null; cursor = pages.at(-1)?._meta.next_cursor ?? null) {
      pages.push(await read(`${path}${cursor && `&cursor=${cursor}`}`));
    }
    return pages.map(({ data }) => data);
  };
  const history = await all(`${CHATS}?limit=30`);
  // 35 chats at 30 a page; the distinct ids in the next check show that the pages neither overlap
  // nor repeat.
  expect(history.map((page) => page.length)).toEqual([30, 5]);
  expect(new Set(history.flat().map(({ chatId }) => chatId)).size).toBe(35);
  expect(history[0][0].isPinned).toBe(true);

  const hits = await all('/bot/search/api/modules/velta?q=market');
  expect(hits.length).toBeGreaterThan(1);
  // A hit's id is the chat id and the block id joined by an underscore. Looking the blocks up must
  // give the same pairs in the same order.
  const ids = hits.flat().map(({ id }) => id.split('_'));
  const blocks = (await read(`${CHATS}/blocks?ids=${ids.map(([, blockId]) => blockId).join()}`)).data;
  expect(blocks.map(({ chatId, blockId }: Block) => [chatId, blockId])).toEqual(ids);
});

test('passes everything else on to the development server, piece by piece, and its sockets', async () => {
  let finish = () => {};
  const metro = createServer(({ headers }, response) => {
    response.write(`${headers.host} ${headers.origin}`);
    // Leaves the reply open until the test calls `finish`, so that a front which collected the
    // whole reply first would never deliver the first piece.
    finish = () => response.end();
  });
  new WebSocketServer({ server: metro }).on('connection', (socket, { headers }) =>
    socket.on('message', (text) => socket.send(`${text} from ${headers.origin}`)),
  );
  await new Promise<void>((resolve) => metro.listen(0, '127.0.0.1', resolve));
  const upstream = `http://127.0.0.1:${(metro.address() as AddressInfo).port}`;
  // A service of its own, because the shared one has no upstream.
  const front = await startLocalService({ upstream });

  const reply = await fetch(`${front.url}/entry.bundle`, { headers: { origin: front.url } });
  const reader = reply.body?.getReader();
  // The first piece is here although the reply has not ended.
  expect(Buffer.from((await reader?.read())?.value ?? []).toString()).toBe(`${new URL(upstream).host} ${upstream}`);
  finish();
  expect((await reader?.read())?.done).toBe(true);

  // `host` can differ from the origin to imitate a foreign page that reaches this machine under a
  // local name. There is no error path: a refused socket ends in the test's timeout.
  const callFrom = (origin: string, host = new URL(origin).host) => {
    const socket = new WebSocket(`${front.url}/inspector/debug`, { origin, headers: { host } });
    socket.on('open', () => socket.send('call'));
    return new Promise((resolve) => socket.on('message', (text) => resolve(String(text))));
  };
  const own = ['localhost', '127.0.0.1', '[::1]', '192.168.1.7'].map((name) => callFrom(`http://${name}:8080`));
  // A foreign page is named as what it is, also when its site's name leads to this machine.
  const foreign = 'http://foreign.example:8080';
  const answers = await Promise.all([...own, callFrom(foreign, 'localhost:8080'), callFrom(foreign)]);
  // Takes the sockets that it passes on with it.
  await front.close();
  await new Promise((resolve) => metro.close(resolve));
  // The service's own origins arrive as the upstream's, while the foreign one keeps its name
  // whichever host it was sent with.
  expect(answers).toEqual([...own.map(() => `call from ${upstream}`), `call from ${foreign}`, `call from ${foreign}`]);
});
