import {
  buildHttpClientInfo,
  generateHeaders,
  type HttpClientInfo,
  jsonResTransfer,
  transferReqLanguage,
} from './clientHeaders';

const origin = 'http://localhost:8080';
const phone: Partial<HttpClientInfo> = {
  appVersion: '1.4.0',
  deviceId: 'aB3_dE6-gH9jK2mN5pQ8r',
  osVersion: '35',
  language: 'en',
};

test('signs as the service checks it', () => {
  const signedOut = generateHeaders(`${origin}/configuration/api/settings`, 'get', buildHttpClientInfo(phone));
  expect(signedOut.Signature).toBe(
    'RZYZcrc0YhRwIOKzL8MHLm2TTJijKuApR03ESXqoepSw/0N7H+g9iyejt7nRYKDEiP/wT6DFbKYZP/kkj/yORg==',
  );
  expect(Object.keys(signedOut)).toEqual([
    'appId',
    'appVersion',
    'deviceId',
    'platformType',
    'osVersion',
    'language',
    'region',
    'Signature',
  ]);

  const info = buildHttpClientInfo({ ...phone, token: 'token-42', userId: '42' });
  const pin = `${origin}/bot/api/chats/65f0c1a2b3c4d5e6f7a8b9c0/pin`;
  const signedIn = generateHeaders(pin, 'PATCH', info, { isPinned: true });
  expect(signedIn).toMatchObject({
    Authorization: 'Bearer token-42',
    Signature: 'ogKlA44yPADTCw32GH6ozfvm/cKqfXtcl1/8xqxQ9XBQM9di5zSYuIf94C3G96ftoVt1YBoPNiY1gaXXsmZitw==',
  });
  // Record, text and bytes of one body have one digest.
  for (const body of ['{"isPinned":true}', new TextEncoder().encode('{"isPinned":true}')]) {
    expect(generateHeaders(pin, 'PATCH', info, body)).toEqual(signedIn);
  }
  expect(generateHeaders(pin, 'PATCH', info, '')).toEqual(generateHeaders(pin, 'PATCH', info, new FormData()));
});

test.each([
  ['zh_TW', 'zh-tw'],
  ['zh-Hant-HK', 'zh-tw'],
  ['zh-cht', 'zh-tw'],
  ['zh-Hans', 'zh-cn'],
  ['zh-SG', 'zh-cn'],
  [' ZH ', 'zh-cn'],
  ['es', 'es'],
  ['ko-KR', 'en'],
  ['fr', 'en'],
  [undefined, 'en'],
])('the service knows the language %s as %s', (tag, language) => {
  expect(transferReqLanguage(tag)).toBe(language);
});

test('long ids in replies arrive unchanged', () => {
  const reply = String.raw`{"id":1234567890123456789,"list":[-9007199254740993, 9007199254740991],"price":0.12345678901234567,
    "text":"\"no 1234567890123456789, really","chat":"1234567890123456789"}`;
  expect(jsonResTransfer(reply)).toEqual({
    id: '1234567890123456789',
    list: ['-9007199254740993', 9007199254740991],
    price: 0.12345678901234567,
    text: '"no 1234567890123456789, really',
    chat: '1234567890123456789',
  });
  expect(() => jsonResTransfer('{1234567890123456789:1}')).toThrow();
});
