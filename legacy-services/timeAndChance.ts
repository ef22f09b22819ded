/** The time and up to ten random characters, both in base 36: unlikely to repeat, and no secret. */
export const timeAndChance = (separator = '') =>
  Date.now().toString(36) + separator + Math.random().toString(36).slice(2, 12);
