/**
 * Tests the real translator with its real texts, once with the full `Intl` and once with parts of
 * it taken away. Each round loads a fresh copy of the module after the removal and restores `Intl`
 * at the end. The tests of a round share that translator, so each one sets the language it needs
 * first.
 */
type Translator = typeof import('./translator');

describe.each([
  ['a full engine', []],
  // What the phone's engine lacks.
  ['an engine without plural rules', ['PluralRules', 'Segmenter'] as const],
])('with %s', (_, absent) => {
  // The descriptors are copied before anything is deleted, so that `afterAll` can put back the
  // very same properties.
  const builtIn = { ...Object.getOwnPropertyDescriptors(Intl) };
  let translator: Translator;
  const t = (key: string, options?: Record<string, unknown>): unknown => translator.appTranslator.t(key, options);

  beforeAll(() => {
    for (const name of absent) Reflect.deleteProperty(Intl, name);
    // The module must be loaded anew in isolation: a copy cached from the first round would have
    // set itself up while `Intl` was still complete.
    jest.isolateModules(() => {
      translator = require('./translator');
    });
  });
  afterAll(() => {
    for (const name of absent) Object.defineProperty(Intl, name, builtIn[name]);
  });

  test('a switch of language shows at once', () => {
    translator.setAppLocale('zh-Hans');
    expect(translator.appTranslator.language).toBe('zh-Hans');
    expect(t('chat:networkErrorRetry')).toBe('网络异常，请稍后重试');
    translator.setAppLocale('en');
    expect(t('chat:networkErrorRetry')).toBe('Network error. Please try again.');
  });

  test('the number of checked orders picks the form of the language', () => {
    const confirm = (count: number) =>
      t('order.prompt.confirm_order_index', { ns: 'card', count, result: count === 1 ? '#2' : '#1, #3' });
    translator.setAppLocale('en');
    expect([confirm(1), confirm(2)]).toEqual(['Confirm order #2', 'Confirm orders #1, #3']);

    // In Chinese both forms read the same, so a marked one shows which was taken.
    const { appTranslator } = translator;
    appTranslator.addResource('zh-Hans', 'card', 'order.prompt.confirm_order_index_other', '其他 {{result}}');
    translator.setAppLocale('zh-Hans');
    // Chinese has the single plural category `other`, so a count of 1 takes the `_other` form too,
    // unlike in English.
    expect([confirm(1), confirm(2)]).toEqual(['其他 #2', '其他 #1, #3']);
  });

  test('a missing text falls back to English, then to the default, then to the key', () => {
    translator.setAppLocale('zh-Hant');
    expect(t('common:confirm')).toBe('Confirm');
    // The English text wins over the given default, which counts only when English has no entry
    // either.
    expect(t('profile:velta_settings_help_title', { defaultValue: 'unused' })).toBe('Help');
    expect(t('velta-auth:velta-login-terms-suffix', { defaultValue: 'unused' })).toBe('');
    expect(t('999', { ns: 'error', defaultValue: '' })).toBe('');
    // With no default, the key comes back without its namespace.
    expect(t('chat:noSuchText')).toBe('noSuchText');
  });

  test('values are inserted as they are', () => {
    translator.setAppLocale('en');
    // The name holds what could be changed on the way: markup that escaping would alter, a
    // replacement pattern, a placeholder and a nested lookup.
    const name = '<b>$& {{name}} $t(chat:today)';
    expect(t('chat:greeting.morning', { name })).toBe(`Morning, ${name}`);
  });
});
