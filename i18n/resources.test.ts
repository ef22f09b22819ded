import { en } from './resources/en';
import { es } from './resources/es';
import { ko } from './resources/ko';
import { zhHans } from './resources/zhHans';
import { zhHant } from './resources/zhHant';

type Texts = { [key: string]: string | Texts };

const flatten = (texts: Texts, path = ''): [string, string][] =>
  Object.entries(texts).flatMap(([key, value]) =>
    typeof value === 'string' ? [[path + key, value] as [string, string]] : flatten(value, `${path}${key}.`),
  );
const placeholders = (text = '') => (text.match(/{{\w+}}/g) ?? []).sort();

const english = new Map(flatten(en));
const overTheAirDebugging = [...english.keys()].filter((key) =>
  /^profile\.velta_settings_ota(?!_reload_(title|body|action|failed)$)/.test(key),
);

test.each<[string, Texts, string[]]>([
  ['en', en, []],
  ['zh-Hans', zhHans, []],
  [
    'zh-Hant',
    zhHant,
    [...overTheAirDebugging, 'profile.velta_settings_help_title', 'profile.velta_settings_help_copy', 'common.confirm'],
  ],
  ['es', es, [...overTheAirDebugging, 'common.confirm']],
  ['ko', ko, []],
])('%s has every text, with the placeholders of the English one', (_, texts, missing) => {
  const translated = new Map(flatten(texts));
  expect(overTheAirDebugging).toHaveLength(33);
  expect([...english.keys()].filter((key) => !translated.has(key)).sort()).toEqual(missing.sort());
  expect([...translated.keys()].filter((key) => !english.has(key))).toEqual([]);
  expect([...translated].filter(([, text]) => !text.trim()).map(([key]) => key)).toEqual([
    'velta-auth.velta-login-terms-suffix',
  ]);
  for (const [key, text] of translated) {
    expect([key, placeholders(text)]).toEqual([key, placeholders(english.get(key))]);
  }
});
