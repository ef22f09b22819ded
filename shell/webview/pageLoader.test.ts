import { createPageLoader } from './pageLoader';
import { parseAllowedWebUrl } from './webAddress';

let visible: boolean;
const loader = () => createPageLoader((shown) => (visible = shown));

beforeEach(() => {
  jest.useFakeTimers();
  visible = true;
});

test('is visible for 250 ms at least, however often a page reports', () => {
  const page = loader();
  page.armCap();
  jest.advanceTimersByTime(100);
  page.requestHide();
  jest.advanceTimersByTime(100);
  page.requestHide();
  jest.advanceTimersByTime(49);
  expect(visible).toBe(true);
  jest.advanceTimersByTime(1);
  expect(visible).toBe(false);
});

test('leaves a page that reports nothing after 12 s', () => {
  loader().armCap();
  jest.advanceTimersByTime(11_999);
  expect(visible).toBe(true);
  jest.advanceTimersByTime(1);
  expect(visible).toBe(false);
});

test('a new page starts anew, and a screen that is gone hears nothing', () => {
  const page = loader();
  page.requestHide();
  page.show();
  jest.advanceTimersByTime(1000);
  expect(visible).toBe(true);
  page.armCap();
  page.dispose();
  jest.advanceTimersByTime(20_000);
  expect(visible).toBe(true);
});

test.each([
  ['https%3A%2F%2Fa.example%2Fx%3Fq%3Da%252Bb', 'https://a.example/x?q=a%2Bb'],
  ['HTTP%3A%2F%2Fa.example', 'HTTP://a.example'],
  ['javascript%3Aalert(1)', null],
  ['https%3A%2F%2F%E0%A4%A', null],
  ['', null],
  [undefined, null],
])('the parameter %j opens %s', (value, address) => expect(parseAllowedWebUrl(value)).toBe(address));
