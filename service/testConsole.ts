/** For tests of code that tells the console what it does. Errors stay visible unless they are part of the test. */
export function muteConsole({ errors = false } = {}) {
  const levels = ['log', 'info', 'warn', ...(errors ? (['error'] as const) : [])] as const;
  for (const level of levels) jest.spyOn(console, level).mockImplementation(() => {});
}
