/*
 * Checks the rules of the neighbouring modules with small tables of inputs and results. Time
 * windows are tested at their edges under a mocked clock, and the multipart body is read back by
 * the platform's own parser instead of being compared as text.
 */
import { getOneLinkParams } from './browser/shareScenes';
import { IpoPermission } from './enums/market';
import { isGreyMarketActive, shouldUseGreyQuote, stanceForSymbolFromStocksToWatch } from './marketRules';
import { encodeChatAttachmentMultipart, sanitizeMultipartFileName } from './multipart';
import { earnNumFloor, formatThousandSeparator, numberFormat } from './numberTexts';
import { isNumeric, validatePassword, validatePhone } from './validators';

/**
 * The flag stands in for the absent permission, and the three times are small so that the table
 * can name each edge.
 */
const ipo = { greyMarketTrading: true, greyMarketTradingStartTime: 10, greyMarketTradingEndTime: 20, listingTime: 30 };

// Trading includes 10 and excludes 20. The quote outlives it and ends at the listing, 30.
test.each([
  [9, false, false],
  [10, true, true],
  [20, false, true],
  [30, false, false],
])('the grey market at %i', (now, isActive, isGreyQuote) => {
  const clock = jest.spyOn(Date, 'now').mockReturnValue(now);
  expect([isGreyMarketActive(ipo), shouldUseGreyQuote(ipo)]).toEqual([isActive, isGreyQuote]);
  // The flag is still true here, so this holds only because a present permission overrides it.
  expect(isGreyMarketActive({ ...ipo, ipoPermission: IpoPermission.UNAVAILABLE })).toBe(false);
  clock.mockRestore();
});

test('a stock that is not watched has no stance', () => {
  const watched = [{ symbol: ' AAPL ', impact: 'Negative' }];
  // Case and blanks are ignored on both sides, and a blank symbol finds nothing.
  expect(['aapl', 'MSFT', ' '].map((symbol) => stanceForSymbolFromStocksToWatch(symbol, watched))).toEqual([
    'bearish',
    null,
    null,
  ]);
});

test('amounts are cut, grouped or rounded', () => {
  // The arrow function matters: map would otherwise pass the index as digits. Cutting goes toward
  // zero, so -1.239 gives -1.23.
  expect([2.999, 5, -1.239, Number.NaN].map((value) => earnNumFloor(value))).toEqual(['2.99', '5.00', '-1.23', '0.00']);
  expect([1234567.8912, '-1234', 999, null].map(formatThousandSeparator)).toEqual([
    '1,234,567.8912',
    '-1,234',
    '999',
    '0',
  ]);
  // Without digits, Intl keeps at most three decimals and rounds, hence 1.235.
  expect([numberFormat(1234.5, 2), numberFormat(1.23456)]).toEqual(['1234.50', '1.235']);
});

test('validators', () => {
  expect(['abc123', 'abcdef', 'abc 123'].map(validatePassword)).toEqual([true, false, false]);
  // Exponents and hexadecimal count as numeric text, but the number 5 fails because it isn't a
  // string.
  expect([' 1e3 ', '0x1f', ' ', 5].map(isNumeric)).toEqual([true, true, false, false]);
  expect(['2015550123', '123', 'none'].map((number) => validatePhone('US', number))).toEqual([true, false, false]);
});

test('a shared address names its scene and platform', () => {
  expect(getOneLinkParams({ c: 0, e: '5', p: 99 })).toEqual({
    campaign: '',
    mediaSource: 'ferrixDetail',
    channel: 'Unknown',
    campaignId: '',
  });
});

// Covers a Windows path with quotes, a stem with no ASCII letters, which takes a name from the
// time, and an extension that cleans away to nothing together with its dot.
test.each([
  ['C:\\docs\\Q3 __ "report".PDF', /^Q3_report\.pdf$/],
  ['年报.pdf', /^file_\w+\.pdf$/],
  ['notes.!!', /^notes$/],
])('the file name %s is cleaned', (name, cleaned) => expect(sanitizeMultipartFileName(name)).toMatch(cleaned));

test("the platform's own reader finds in a multipart body what went into it", async () => {
  // The bytes hold a line break and two hyphens, the way a boundary line begins, plus 0 and 255,
  // which would expose any handling of the content as text.
  const fileBytes = Uint8Array.of(0, 13, 10, 45, 45, 255);
  const { body, contentType } = await encodeChatAttachmentMultipart({
    fileBytes,
    fileName: 'a b.jpg',
    mimeType: 'IMAGE/JPG; q=1',
    chatId: 'c1',
  });
  // The reader finds the parts through the boundary in the header, so this also proves that body
  // and content type agree.
  const form = await new Response(body as BodyInit, { headers: { 'content-type': contentType } }).formData();
  const { file, ...texts } = Object.fromEntries(form as unknown as Iterable<[string, File]>);
  expect(texts).toEqual({ fileName: 'a_b.jpg', chatId: 'c1' });
  expect([file!.name, file!.type, [...new Uint8Array(await file!.arrayBuffer())]]).toEqual([
    'a_b.jpg',
    'image/jpeg',
    [...fileBytes],
  ]);
  await expect(encodeChatAttachmentMultipart({ fileName: 'a' })).rejects.toThrow('missing file/fileBytes');
});
