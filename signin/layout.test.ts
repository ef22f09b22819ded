/*
 * Checks where the form is placed for several top insets and header heights.
 */
import { getAuthLoginScreenLayout } from './layout';

// In the fourth row the header wins over 24 + 44, and otpViewTop is max(100, 24 + 78) - 80 = 22.
// In the last row the floors 8, 72 and 20 apply.
test.each([
  [0, 0, { headerInset: 44, tabsTop: 38, inputTop: 108, otpViewTop: 56 }],
  [24, 0, { headerInset: 68, tabsTop: 16, inputTop: 86, otpViewTop: 34 }],
  [24, 30, { headerInset: 68, tabsTop: 16, inputTop: 86, otpViewTop: 34 }],
  [24, 80, { headerInset: 80, tabsTop: 8, inputTop: 74, otpViewTop: 22 }],
  [48, 104, { headerInset: 104, tabsTop: 8, inputTop: 74, otpViewTop: 22 }],
  [48, 200, { headerInset: 200, tabsTop: 8, inputTop: 72, otpViewTop: 20 }],
])('below an inset of %i and a header of %i points', (top, headerHeight, places) => {
  expect(getAuthLoginScreenLayout({ top }, headerHeight)).toEqual(places);
});
