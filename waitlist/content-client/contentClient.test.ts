/*
 * Runs the content client against a fake `fetch`, from the built URL and headers to the parsed
 * activity or the error. `service` sets up one canned reply and returns the mock with the client's
 * calls, so a test can check both what was sent and what came back.
 */
import { createCmsClient } from './activityApi';
import { ActivityCmsApi } from './ActivityCmsApi';
import { createCmsRequest } from './cmsRequest';

/**
 * A string body is sent as it is, anything else as JSON. The two slashes at the end of `baseUrl`
 * must be trimmed, or the URLs expected below would not match.
 */
function service(body: unknown, status = 200, statusText = '') {
  const text = async () => (typeof body === 'string' ? body : JSON.stringify(body));
  const fetch = jest.fn(async (_url: string, _init: RequestInit) => ({ status, statusText, text }));
  const options = { baseUrl: 'https://cms.example//', token: 'key', fetch };
  return { fetch, request: createCmsRequest(options), ...createCmsClient(options).activity };
}

test('values are encoded, the names of the query are not, and only the token goes along', async () => {
  const { fetch, list, getByCode, register, getQueue } = service({});
  await list();
  // The reply `{}` has no `data`, which reads as an empty list and so as no activity.
  expect(await getByCode('a b')).toBeNull();
  await getQueue('a/b', '4&2');
  await register('a b', '42');
  expect(fetch.mock.calls.map(([url]) => url.replace('https://cms.example/api/activities', ''))).toEqual([
    '?pagination[page]=1&pagination[pageSize]=25',
    '?pagination[page]=1&pagination[pageSize]=1&filters[code][$eq]=a%20b',
    '/a%2Fb/queue?userId=4%262',
    '/a%20b/register',
  ]);
  expect(fetch.mock.lastCall?.[1]).toEqual({
    method: 'POST',
    body: '{"userId":"42"}',
    headers: { Authorization: 'Bearer key', 'Content-Type': 'application/json' },
  });
  // '..' would climb out of the path. As `register` is async, the error from `pathSegment` comes
  // as a rejection.
  await expect(register('..', '42')).rejects.toThrow('not an id');
});

test.each<[HeadersInit]>([
  [{ authorization: 'own' }],
  [[['authorization', 'own']]],
  [new Headers({ authorization: 'own' })],
])('a caller keeps its own authorization: %j', async (headers) => {
  // Header names compare without case, so the lower-case `authorization` keeps the token from
  // being added beside it. The empty body reads as undefined.
  const { fetch, request } = service('');
  expect(await request('/x', { headers })).toBeUndefined();
  expect(fetch.mock.lastCall?.[1].headers).toEqual({ authorization: 'own' });
});

test('both forms of an activity are read', async () => {
  // The nested entry has no `displayCount`, so it gets 12 + 0; the flat one sends 0, which must
  // win over 3 + 4.
  const nested = { id: 7, attributes: { realCount: '12', enabled: 1 } };
  const flat = { id: 8, realCount: 3, paddedCount: 4, displayCount: 0 };
  expect(await service({ data: [nested, null, flat], meta: { page: 1 } }).list()).toMatchObject({
    data: [
      { documentId: '7', realCount: 12, paddedCount: 0, displayCount: 12, enabled: true },
      { documentId: undefined, displayCount: 0, enabled: false },
    ],
    meta: { page: 1 },
  });
});

// The rows go down the order of choice: the message in the body, the body's text, the status text,
// then a general sentence with the status.
test.each([
  [{ error: { message: 'No such activity' } }, 'Not Found', 'No such activity'],
  ['Bad gateway', 'Oops', 'Bad gateway'],
  [{ error: { message: '' } }, 'Not Found', 'Not Found'],
  ['', '', 'CMS request failed (404)'],
])('a failure with the body %j and the status text "%s" says "%s"', async (body, statusText, message) => {
  // An empty body is stored as undefined, not as ''.
  const failure = { name: 'CmsApiError', message, status: 404, body: body || undefined };
  await expect(service(body, 404, statusText).list()).rejects.toMatchObject(failure);
});

test('an empty reply, and a missing address or token, are failures', async () => {
  await expect(service('').register('a', '42')).rejects.toThrow();
  // Trimming '//' leaves nothing, and the address is checked before the token, so this error comes
  // first though both are missing.
  expect(() => createCmsClient({ baseUrl: '//', token: '' })).toThrow('@purnex/cms: baseUrl is required');
  expect(() => createCmsClient({ baseUrl: 'x', token: '' })).toThrow('@purnex/cms: token is required');
  // Needs a test run whose build settings hold no test token.
  expect(() => new ActivityCmsApi('staging')).toThrow('CMS_ACTIVITY_TOKEN for env "staging" is not configured');
});
