import {
  buildAcqProfileProps,
  buildAttributedDownloadUrl,
  buildChatShareUrl,
  parseInviteCodeFromUrl,
  touchFromUtm,
} from './acquisition';

test.each([
  ['velta://deeplink?c=&invite_code=K7', 'K7'],
  ['?c=%20&inviteCode=K7', ''],
  [`https://link.test/?af_dp=${encodeURIComponent('velta://open?a=1&c=K7')}`, 'K7'],
  ['https://link.test/%zz?a=1&C=%20K7', 'K7'],
  ['c=K7', ''],
])('the invite code of %s', (url, code) => expect(parseInviteCodeFromUrl(url)).toBe(code));

test('a touch needs more than a search term, and names only what it has', () => {
  expect(touchFromUtm({ utm_term: 'gold' })).toBeUndefined();
  const touch = touchFromUtm({ channel: ' news ', mediaSource: 'ads', campaignId: '7', campaign: 'spring' });
  expect(buildAcqProfileProps(undefined, touch)).toEqual({ acq_last_source: 'news', acq_last_campaign: '7' });
});

test('links carry their attribution in a fixed order', () => {
  expect(buildChatShareUrl({ origin: 'https://site.test/', locale: 'zh-Hant', shareId: 's1', inviteCode: 'K7' })).toBe(
    'https://site.test/zh-Hant/share/s1?c=K7&utm_source=user_share&utm_medium=referral&utm_campaign=chat_share&utm_content=s1',
  );
  expect(
    buildAttributedDownloadUrl('https://site.test/get', {
      acq: { source: 'old', content: 'x' },
      search: '?invite_code=K7&utm_source=new&other=1',
    }),
  ).toBe('https://site.test/get?utm_source=new&utm_content=download_qr&invite_code=K7&c=K7');
});
