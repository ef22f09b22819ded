import type * as phone from './languages';

// The library also works out each language's number format, and so holds up the start while the browser loads those.
export const preferredLanguages: typeof phone.preferredLanguages = () =>
  navigator.languages.map((languageTag) => ({ languageTag }));
