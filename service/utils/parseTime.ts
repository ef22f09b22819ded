const DATE_ONLY = /^\d{4}-\d\d(-\d\d)?$/;

/**
 * Reads a time as milliseconds since 1970; NaN for what is none. A date without a time is that day here, which the
 * platform takes for the day in London.
 */
export const parseTime = (text: string) => Date.parse(DATE_ONLY.test(text) ? `${text.padEnd(10, '-01')}T00:00` : text);
