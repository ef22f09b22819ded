/**
 * Runs one step of a request, and aborts the request when the time is up before the step has ended. The step then
 * ends in any case: a platform can leave the read of an aborted reply pending, or take what has come for the whole.
 */
export async function abortAfter<T>(
  limitMs: number,
  run: (signal: AbortSignal) => Promise<T>,
  request = new AbortController(),
): Promise<T> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const timeIsUp = new Promise<never>((_, reject) => {
    timer = setTimeout(() => {
      request.abort();
      reject(new Error('The request has taken too long.'));
    }, limitMs);
  });
  try {
    return await Promise.race([run(request.signal), timeIsUp]);
  } finally {
    clearTimeout(timer);
  }
}
