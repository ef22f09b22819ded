import { generateAvatar, isDefaultAvatar } from './avatar';
import { debounce, throttle } from './callRate';
import { deepClone } from './deepClone';
import { validatePrefixZeroPhone } from './phoneValidators';
import { validateEmail, validateValidateCode } from './validators';

test.each([
  [' alice ', '7', 'A', '#ff9b9b'],
  ['bob', 'x7', 'B', '#9bc5ff'],
  ['bob', '007a9', 'B', '#ff9b9b'],
  ['', '1234567890123456789', 'R', '#b59bff'],
  ['  ', -3, 'V', '#ff9b9b'],
  ['𝒜da', 2, '𝒜', '#ffdb9b'],
])('the avatar of %j with the id %j', (name, id, avatarStr, avatarColor) => {
  expect(generateAvatar(name, id)).toEqual({ avatarStr, avatarColor });
});

test('knows the addresses that stand for no picture', () => {
  const addresses = [undefined, ' ', 'https://cdn/avatar-default/avatar-default.png?x=1', 'https://cdn/a.png'];
  expect(addresses.map(isDefaultAvatar)).toEqual([true, true, true, false]);
});

test('checks addresses and codes', () => {
  const valid = ['a&b*c@x-y.co', 'a.b+c@x.abcdefg'];
  const invalid = [undefined, '', ' a@x.com', '.a@x.com', 'a.@x.com', 'a@x.c', 'a@x.abcdefgh'];
  expect(valid.filter(validateEmail)).toEqual(valid);
  expect(invalid.filter(validateEmail)).toEqual([]);
  expect(['123456', '12345', '1234567', '12 456', '１２３４５６', '123456\n'].filter(validateValidateCode)).toEqual([
    '123456',
  ]);
});

test.each([
  ['00868613800138000', false],
  ['008613800138000', true],
  ['0086 138 0013 8000', true],
  ['008612345', false],
  ['00012015550123', true],
  ['00015550123', false],
  ['008600012345678', true],
  ['abcd', true],
  ['abcdef', false],
  [undefined, false],
])('the phone identity %j', (identity, valid) => {
  expect(validatePrefixZeroPhone(identity)).toBe(valid);
});

test('rates of calls', () => {
  jest.useFakeTimers({ now: 0 });
  const run = jest.fn();
  const debounced = debounce(run, 300);
  const throttled = throttle(run, 1000);
  throttled('first');
  for (const call of ['a', 'b', 'c']) {
    debounced(call);
    jest.advanceTimersByTime(100);
  }
  throttled('dropped');
  jest.advanceTimersByTime(199);
  expect(run.mock.calls).toEqual([['first']]);
  jest.advanceTimersByTime(501);
  throttled('next');
  jest.runAllTimers();
  expect(run.mock.calls).toEqual([['first'], ['c'], ['next']]);
  jest.useRealTimers();
});

test('copies trees', () => {
  const tree = { at: new Date(5), list: [{ a: 'text' }], map: new Map([[1, 2]]), run: () => 1 };
  const copy = deepClone(tree);
  expect(copy).toEqual({ ...tree, map: {} });
  expect([copy.at === tree.at, copy.list[0] === tree.list[0], copy.run === tree.run]).toEqual([false, false, true]);
  const bare = Object.create(null);
  expect([deepClone(bare) === bare, deepClone(null), deepClone(3)]).toEqual([true, null, 3]);
});
