import { buildVeltaProAnswers, validateVeltaProForm, type VeltaProWaitlistForm } from './answers';
import { getVeltaProCopy, resolveVeltaProCopyLocale } from './copy';
import { getVeltaProSystemContext, isVeltaProActivityAvailable, splitAccountPhone } from './fields';
import { regionLabel } from './form/regions';
import { chooseAgain, resolveVeltaProQuestions } from './questions';

const question = (field: string, schema?: object) => ({ id: field, field, uiSchema: JSON.stringify(schema) });
const FILLED: VeltaProWaitlistForm = {
  email: ' ann@example.com ',
  dialCode: '86',
  phoneLocal: '138 0013-8000',
  isQV: 'true',
  masterAccountId: ' QV1 ',
  consent: true,
};

test('each locale finds its texts; Spanish has the English form', () => {
  const locales = [' zh-TW', 'zh-Hant-HK', 'zh', 'es-MX', 'ko', 'fr', null];
  expect(locales.map(resolveVeltaProCopyLocale)).toEqual(['zh-Hant', 'zh-Hant', 'zh-Hans', 'es', 'ko', 'en', 'en']);
  expect(getVeltaProCopy('es')).toMatchObject({ successToast: '¡Ya estás dentro!', backTitle: 'Join Velta Pro' });
});

test.each([
  [true, ' ', true],
  [true, 'phase 2', true],
  [true, '2999-01-01T00:00:00Z', true],
  [true, ' 2020-01-01T00:00:00Z ', false],
  [false, null, false],
])('enabled %s with the end %j is open: %s', (enabled, endAt, open) => {
  expect(isVeltaProActivityAvailable({ enabled, endAt })).toBe(open);
});

test.each([
  ['+0086 138-00', { dialCode: '86', localNumber: '13800' }],
  ['0000123', { dialCode: '1', localNumber: '123' }],
  ['0086', null],
])('the account phone %j is split into %j', (phone, parts) => {
  expect(splitAccountPhone(phone)).toEqual(parts);
});

test('options take the app’s words where it has some, and are split at spaced dashes elsewhere', () => {
  const trading = [
    { value: 1, label: 'x' },
    { value: '', label: 'y' },
    { value: '4', label: 'All-in - a – b' },
  ];
  const isQv = [{ value: '1', label: '是' }, { value: 'b', label: '沒有' }, { value: 'c' }];
  const resolved = resolveVeltaProQuestions(
    [question('tradingExperience', { options: trading }), question('isQV', { options: isQv })],
    'en',
  );
  expect(resolved.tradingExperience?.options).toEqual([
    getVeltaProCopy('en').tradingFallback[0],
    { value: '4', title: 'All-in', subtitle: 'a — b' },
  ]);
  expect(resolved.isQV?.options.map(({ title }) => title)).toEqual(['Yes', 'No', 'c']);
});

test.each([
  [
    'false',
    [
      { value: '1', title: 'Yes' },
      { value: '0', title: 'No' },
    ],
    '0',
  ],
  [
    'false',
    [
      { value: 'true', title: 'No' },
      { value: 'false', title: 'Yes' },
    ],
    'true',
  ],
  [
    'true',
    [
      { value: 'y', title: '是' },
      { value: 'n', title: '否' },
    ],
    'y',
  ],
  [
    'true',
    [
      { value: 'a', title: 'Live' },
      { value: 'b', title: 'Paper' },
    ],
    '',
  ],
  ['', [{ value: '1', title: 'Yes' }], ''],
  [
    'true',
    [
      { value: 'y', title: 'Yes' },
      { value: 'true', title: 'Yes' },
    ],
    'true',
  ],
])('the choice %j among %j is %j', (value, options, expected) => {
  expect(chooseAgain(value, getVeltaProCopy('en').isQvFallback, options)).toBe(expected);
});

test('the later question counts, an unavailable one does not, and a broken schema falls back', () => {
  const questions = [
    question('email'),
    question('email', { title: ' Mail ', props: { required: true } }),
    { ...question('region'), available: false },
    { ...question('isQV'), uiSchema: '{' },
  ];
  const { isQvLabel, isQvFallback } = getVeltaProCopy('zh');
  expect(resolveVeltaProQuestions(questions, 'zh')).toEqual({
    email: { id: 'email', field: 'email', title: 'Mail', required: true, options: [] },
    isQV: { id: 'isQV', field: 'isQV', title: isQvLabel, required: false, options: isQvFallback },
  });
});

test.each([
  [{}, true, {}],
  [{}, false, { email: 'invalidEmail', phoneNumber: 'invalidPhone' }],
  [{ email: ' ', phoneLocal: ' ', isQV: '' }, false, { email: 'required', phoneNumber: 'required', isQV: 'required' }],
  [{ masterAccountId: ' ', consent: false }, true, { masterAccountId: 'required', consent: 'required' }],
  [{ masterAccountId: '', isQV: '0' }, true, {}],
])('the form with %j and valid formats (%s) has the errors %j', (values, valid, errors) => {
  expect(validateVeltaProForm({ ...FILLED, ...values }, { emailValid: valid, phoneValid: valid })).toEqual(errors);
});

test.each([
  ['true', 'QV1'],
  ['false', ''],
])('what is asked is answered in a fixed order; after "%s" the account number is %j', (isQV, number) => {
  const asked = ['waitlist_position', 'region', 'masterAccountId', 'tradingExperience', 'phoneNumber', 'email'];
  const questions = resolveVeltaProQuestions(asked.map((field) => question(field)));
  expect(buildVeltaProAnswers(questions, { ...FILLED, isQV }, getVeltaProSystemContext({ region: '' }))).toEqual([
    { questionId: 'email', answer: 'ann@example.com' },
    { questionId: 'phoneNumber', answer: '+8613800138000' },
    { questionId: 'masterAccountId', answer: number },
    { questionId: 'region', answer: 'CN' },
    { questionId: 'waitlist_position', answer: '0' },
  ]);
});

test('the region’s label prefers the United States, and does without a country', () => {
  const countries = Object.entries({ CA: '1', US: '1', DE: '0049' }).map(([acronym, phoneCode]) => ({
    acronym,
    phoneCode,
    name: acronym,
    englishName: acronym,
  }));
  expect(['1', '49', '033', 'x'].map((code) => regionLabel(countries, code))).toEqual(['US +1', 'DE +49', '+33', '+x']);
});
