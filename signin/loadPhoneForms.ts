let loaded: typeof import('./phoneForms') | undefined;

export const loadPhoneForms = async () => (loaded ??= await import('./phoneForms'));

/** Nothing until a load has ended. */
export const loadedPhoneForms = () => loaded;
