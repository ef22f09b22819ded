import { APP_LOCALE_OPTIONS } from '@/i18n/appLocale';

/** Each language is named in itself, whatever the app speaks. */
export const useLocaleOptions = () => APP_LOCALE_OPTIONS;

export const useLocaleLabel = (locale: string) => useLocaleOptions().find(({ value }) => value === locale)?.label;
