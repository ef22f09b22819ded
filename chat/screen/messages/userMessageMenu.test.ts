import { getUserMessageMenuHeight, getUserMessageMenuTop, resolveUserMessageMenuPlacement } from './userMessageMenu';

test.each([
  { y: 100, height: 60, below: true },
  { y: 650, height: 50, below: false },
  { y: 60, height: 680, below: false },
  { y: 100, height: 540, below: true },
  { y: 100, height: 540, bottomInset: 120, below: false },
  { y: 130, height: 60, topInset: 100, bottomInset: 600, below: false },
  // It fits only on the far side.
  { y: 150, height: 200, bottomInset: 400, below: false },
  { y: 450, height: 100, topInset: 400, below: true },
])('the menu of two items goes where it fits: $y + $height', ({ y, height, below, ...insets }) => {
  const menuHeight = getUserMessageMenuHeight(2);
  const space = { bubbleY: y, bubbleHeight: height, screenHeight: 800, menuHeight, ...insets };
  expect(resolveUserMessageMenuPlacement(space)).toBe(below);
});

test.each([
  ['below a short question', 100, 60, 70],
  ['above one in the lower half', 500, 60, -113],
  ['over one that fills the screen, below the header', 90, 700, 18],
  ['over one that reaches beyond both edges', -400, 2000, 508],
  ['below one that ends near the header', -500, 640, 650],
])('the menu stands %s', (_, bubbleY, bubbleHeight, top) => {
  const space = { bubbleY, bubbleHeight, screenHeight: 800, menuHeight: 103, topInset: 100, bottomInset: 150 };
  expect(getUserMessageMenuTop(space)).toBe(top);
});

test('the height follows the items', () => {
  expect([0, 1, 2].map(getUserMessageMenuHeight)).toEqual([54, 54, 103]);
});
