/*
 * Pins down version comparison, the offer of an update and the choice of a description text.
 */
import { compareSemver, decideAppVersionUpdate, resolveAppVersionDescription } from './appVersion';

// The v makes the first piece unreadable as a number, so v3.0.0 counts as 0.0.0 and the result is
// 0 - 3.
test.each([
  ['1.2.10', '1.2.9', 1],
  ['1.2', '1.2.0', 0],
  ['2.0.0+7', '2.0.0-beta.1', 0],
  ['v3.0.0', '3.0.0', -3],
  [undefined, '0.0.1', -1],
])('%s against %s is %d', (a, b, difference) => {
  expect(compareSemver(a, b)).toBe(difference);
});

test.each([
  [{ newVersion: '1.10.0', minVersion: '1.9.0' }, true],
  [{ newVersion: '1.4.0', hasUpdate: '1' }, true],
  [{ newVersion: '1.4.0', hasUpdate: 'true' }, false],
  [{ newVersion: '', hasUpdate: true }, false],
  [null, false],
])('with 1.4.0 installed, %j offers an update: %s', (latest, hasUpdate) => {
  expect(decideAppVersionUpdate('1.4.0', latest)).toEqual({ hasUpdate, force: false });
});

// For ko there is no key list; en is blank and n holds no text, so es is taken.
test.each([
  ['{"en":"New","zh_CN":" 新 "}', 'zh-Hans', '新'],
  ['{"zh_CN":"新","en":"New"}', 'zh-Hant', 'New'],
  ['{"en":" ","n":1,"es":"Nuevo"}', 'ko', 'Nuevo'],
  ['{"en":" "}', 'en', ''],
  [' ["New"] ', 'en', '["New"]'],
  [undefined, 'en', ''],
])('the description %s reads in %s as %j', (description, locale, text) => {
  expect(resolveAppVersionDescription(description, locale)).toBe(text);
});
