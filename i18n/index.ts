export * from './appLocale';
export { appTranslator, default, setAppLocale } from './translator';
