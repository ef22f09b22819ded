export interface ReceivedCall {
  method: string;
  path: string;
  query: URLSearchParams;
  body: any;
}

/** For tests: takes the service's place. What `answer` makes of a call is the body of the reply. */
export function playService(answer: (call: ReceivedCall) => unknown, status = () => 200) {
  const service = jest.fn(async (url: string, { method = 'GET', body }: { method?: string; body?: string } = {}) => {
    const { pathname, searchParams } = new URL(url);
    const reply = await answer({ method, path: pathname, query: searchParams, body: body && JSON.parse(body) });
    return { status: status(), text: async () => JSON.stringify(reply) };
  });
  globalThis.fetch = service as unknown as typeof fetch;
  return service;
}

type Reply = { code?: number; message?: string; data?: unknown };
type Answer = Reply | ((body: any) => Reply | Promise<Reply>);

/** Answers calls by method and path, any other one with a plain success, and lists them in their order. */
export function answerCalls(answers: Record<string, Answer>) {
  const calls: string[] = [];
  playService(async ({ method, path, body = {} }) => {
    const call = `${method} ${path}`;
    calls.push(call);
    const answer = answers[call] ?? {};
    return { code: 200, ...(await (typeof answer === 'function' ? answer(body) : answer)) };
  });
  return calls;
}
