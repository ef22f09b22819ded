/*
 * Pins down what the API clients send, without a network. The clients share a stub request
 * function that records each call and answers with code 200, so the tests compare recorded
 * methods, addresses, headers and bodies. Base addresses come from a mocked app configuration. The
 * last tests also cover the helpers that merge stream capabilities and parse stored question
 * texts.
 */
import type { ApiCall } from '../requestTypes';
import { AccountApi } from './AccountApi';
import { AuthApi } from './AuthApi';
import { BotApi } from './BotApi';
import { CommonApi } from './CommonApi';
import { ConfigurationQuestionApi } from './ConfigurationQuestionApi';
import { CaptchaType } from './enums';
import { HotCardApi } from './HotCardApi';
import { parseConfigurationQuestionAnswerValue, parseConfigurationQuestionUiSchema } from './questionAnswers';
import { SearchApi } from './SearchApi';
import { CARD_STREAM_CAPABILITIES, mergeStreamCapabilities } from './streamCapabilities';
import { ToolPresentationApi } from './ToolPresentationApi';
import { VeltaAuthApi } from './VeltaAuthApi';
import { VeltaBrokerApi } from './VeltaBrokerApi';
import { VeltaConfigApi } from './VeltaConfigApi';

// Jest hoists this above the imports, so the clients see these addresses from the moment they
// load. Each host is different, which lets a test tell from an address which setting was used.
jest.mock('expo-constants', () => ({
  __esModule: true,
  default: {
    expoConfig: {
      extra: {
        appEnv: 'staging',
        apiUrl: 'https://api',
        apiUrlTest: 'https://api.test',
        gatewayUrlTest: 'https://gateway.test',
      },
    },
  },
}));
// The addresses of an app, not of a server process.
globalThis.window = globalThis as typeof globalThis & Window;

const env = 'staging';
const calls: ApiCall[] = [];
/**
 * Records before answering, so `calls` also shows the order. The reply has no `data`, which is
 * enough for tests that look at requests alone.
 */
const request = async <T>(call: ApiCall) => {
  calls.push(call);
  return { code: 200 } as T;
};
const auth = new AuthApi(env, request, true);
const bot = new BotApi(env, request, 'velta');
const common = new CommonApi(env, request, true);
const questions = new ConfigurationQuestionApi(env, request, true);
const broker = new VeltaBrokerApi(env, request);
const links = new VeltaAuthApi(env, request, true);

beforeEach(() => {
  // Emptied in place, because the stub keeps pushing to this same array.
  calls.length = 0;
});

// The product name is matched exactly: `'Velta'` gets the gateway, as does no product at all,
// while `true` gets the product address. `HotCardApi` differs in its default, which is the product
// address. In production the broker client uses `apiUrl` instead of the test address.
test('each class chooses its base address', () => {
  const gateway = 'https://gateway.test';
  const product = 'https://api.test';
  const bases = [
    new BotApi(env, request),
    new BotApi(env, request, 'Velta'),
    new BotApi(env, request, true),
    new HotCardApi(env, request, 'api'),
    new HotCardApi(env, request),
    new AuthApi(env, request),
    new VeltaBrokerApi('production', request),
  ].map(({ baseUrl }) => baseUrl);
  expect(bases).toEqual([gateway, gateway, product, gateway, product, gateway, 'https://api']);
});

// Each row's text is both the title and the expected request. The rows fix small differences: a
// limit of 0 is sent but a null one is not, an empty `ids` stays while a blank chat id goes, and
// `normal` adds no `veltaMode`. The `+` in an identity must become `%2B`, since a bare `+` in a
// query is commonly read as a space.
test.each<[string, () => Promise<unknown>]>([
  [
    'GET /verification/api/captcha/app/security/anonymous/doRisk?captcha_type=ALI_CLOUD&type=2&identity=a%2Bb%40x.com',
    () => auth.needCaptcha('ALI_CLOUD', CaptchaType.email, 'a+b@x.com'),
  ],
  ['GET /account/api/users/accounts?type=2&identity=a%2Bb%26c@x.com', () => auth.isRegister(2, 'a+b&c@x.com')],
  ['GET /configuration/api/settings', () => common.getAppSettings()],
  ['GET /configuration/api/question?questionType=2', () => questions.getQuestionsByType(2)],
  ['GET /bot/api/chats', () => bot.getHistory('', null, null)],
  ['GET /bot/api/chats?cursor=a+b&limit=30&veltaMode=pro', () => bot.getHistory('a b', 30, 'pro')],
  ['DELETE /bot/api/chats/65f0', () => bot.deleteChat('65f0', 'normal')],
  ['DELETE /bot/api/chats/65f0?veltaMode=pro', () => bot.deleteChat('65f0', 'pro')],
  ['GET /bot/api/chats/blocks?ids=', () => bot.batchGetMessages('', null, '  ')],
  ['GET /bot/api/chats/blocks?ids=b1&veltaMode=pro&chatId=65f0', () => bot.batchGetMessages('b1', 'pro', ' 65f0 ')],
  ['POST /bot/api/chats/notification-events/ws-ticket?veltaMode=pro', () => bot.createNotificationEventsWsTicket()],
  [
    'GET /bot/api/chats/notification-events?veltaMode=pro&cursor=c-7&limit=0',
    () => bot.listNotificationEvents({ cursor: 'c-7', limit: 0, conversationId: '' }),
  ],
  ['GET /bot/api/charts/reports/r%2F1?chatId=a%20b', () => bot.getChartReport('r/1', 'a b')],
  ['POST /bot/api/chats/a%2Fb%3Fc%23/blocks/1/abort', () => bot.abortBlock('a/b?c#', '1')],
  ['GET /bot/search/api/modules/velta?q=gold', () => new SearchApi(env, request, true).searchVeltaModules('gold', '')],
  ['GET /bot/api/velta-auth/status', () => links.getStatus()],
  [
    'GET /bot/api/velta-auth/status?with_profile=1&reauth=1',
    () => links.getStatus({ reauth: true, with_profile: true }),
  ],
  ['GET /velta/accounts?sync=false&include_pnl=true', () => broker.getAccounts({ includePnl: true })],
  ['DELETE /velta/accounts/webull%3A1', () => broker.disconnect('webull:1')],
  ['POST /bot/api/chats/empty', () => broker.createEmptyChat({})],
])('%s', async (expected, call) => {
  await call();
  // Only the product host is cut off, so a call to the gateway keeps its host and fails. Comparing
  // whole lists also proves that exactly one request was made.
  expect(calls.map(({ method, url }) => `${method} ${url.replace('https://api.test', '')}`)).toEqual([expected]);
});

test('bodies and headers hold what the service reads, and no more', async () => {
  // `reason` is there to be dropped: the expected body below holds `captcha` alone. `field` in the
  // first answer serves the same purpose.
  const account = { captcha: '123456', reason: 'none' };
  await auth.deleteAccount(account);
  await auth.logout();
  const answers = [
    { questionId: 7, answer: ['1', '2'], field: 'goal' },
    { questionId: 8, answer: '2' },
  ];
  await questions.submitAnswers(42, answers);
  await new AccountApi(env, request, true).updateAccountLanguage('zh-Hant');
  await new ToolPresentationApi(env, request, true).getConfig('zh-Hans', 'standard');
  await new VeltaConfigApi(env, request, true).getInputPrompts();
  await broker.startSync();
  // Method and address are taken out, leaving the rest of each call in the order made. `toEqual`
  // ignores keys that are undefined, so those would not fail here.
  expect(calls.map(({ method, url, ...rest }) => rest)).toEqual([
    { data: { captcha: '123456' } },
    {},
    {
      headers: { userId: '42' },
      data: [
        { questionId: 7, answer: '["1","2"]' },
        { questionId: 8, answer: '2' },
      ],
    },
    { locale: 'zh-Hant' },
    { locale: 'zh-Hans' },
    { headers: { language: 'en', userId: '0' } },
    { data: {} },
  ]);
});

// The async methods reject, but the address builder is synchronous and throws, hence the arrow
// function around it. The empty `calls` shows that a refused id stops the call before anything is
// sent.
test('an id cannot lead a call to another endpoint', async () => {
  await expect(bot.deleteChat('..')).rejects.toThrow();
  await expect(bot.likeOrDislike('65f0', '.', 'positive')).rejects.toThrow();
  expect(calls).toEqual([]);
  expect(() => bot.sseSendMessageUrl('..')).toThrow();
  expect(bot.sseResumeBlockStreamUrl('draft-1', 'b?', 'a b')).toBe(
    'https://api.test/bot/api/chats/draft-1/blocks/b%3F/stream?after=a+b',
  );
});

test('chat reads announce what the app can draw', async () => {
  // A client of its own, because the property set below would otherwise stay on the shared `bot`
  // for later tests. The same instance sends different headers before and after, so the value is
  // read per call.
  const reader = new BotApi(env, request, 'velta');
  await reader.getChatHistoryMessage('65f0');
  reader.readStreamCapabilities = CARD_STREAM_CAPABILITIES;
  await reader.getChatHistoryMessage('65f0');
  expect(calls.map(({ headers }) => headers)).toEqual([
    {},
    { streamCapabilities: 'chart_cards_v1,order_detail_account_v1' },
  ]);
  // Undefined gives the default, but an empty text stays empty. Names are trimmed and blanks
  // dropped; the second list adds just what the first lacks, here `c`, while the repeated `a`
  // within the first list remains.
  expect([
    mergeStreamCapabilities(undefined),
    mergeStreamCapabilities(' a,, b ,a', 'b, c,a'),
    mergeStreamCapabilities('', ''),
  ]).toEqual(['tool_presentation_v2', 'a,b,a,c', '']);
});

test('reads what the question service keeps as text', () => {
  // Only objects and arrays count as a schema: broken JSON, blank text and valid JSON scalars such
  // as `3` all give null.
  expect(
    [undefined, '  ', '{', '3', '"a"', 'null', '{"title":"t"}', '[1]'].map(parseConfigurationQuestionUiSchema),
  ).toEqual([null, null, null, null, null, null, { title: 't' }, [1]]);
  // Only a JSON array is unpacked, with its items turned into text, so 1 becomes `'1'`. Other text
  // comes back unchanged, including the leading space of `' 7'`, and blank or missing input gives
  // an empty text.
  expect([undefined, ' ', '[1,"a"]', '{"a":1}', ' 7'].map(parseConfigurationQuestionAnswerValue)).toEqual([
    '',
    '',
    ['1', 'a'],
    '{"a":1}',
    ' 7',
  ]);
});
