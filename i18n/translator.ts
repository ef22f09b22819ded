// The phone's JavaScript engine has no plural rules of its own; they must be there before the translator is.
import 'intl-pluralrules';

import { createInstance } from 'i18next';
import { initReactI18next } from 'react-i18next';

import { type AppLocale, getSystemAppLocale } from './appLocale';
import { en } from './resources/en';
import { es } from './resources/es';
import { ko } from './resources/ko';
import { zhHans } from './resources/zhHans';
import { zhHant } from './resources/zhHant';

/** The app's one translator. Every lookup names its namespace: `t('chat:today')` or `t('today', { ns: 'chat' })`. */
export const appTranslator = createInstance();

void appTranslator.use(initReactI18next).init({
  resources: { en, 'zh-Hans': zhHans, 'zh-Hant': zhHant, es, ko },
  lng: getSystemAppLocale(),
  fallbackLng: 'en',
  defaultNS: false,
  // With all texts in memory, the translator is ready at once and a switch of language waits for nothing.
  initAsync: false,
  interpolation: { escapeValue: false },
});

export function setAppLocale(locale: AppLocale) {
  void appTranslator.changeLanguage(locale);
}

export default appTranslator;
