type Reply = { code?: number; message?: string; data?: unknown };
type Answer = Reply | ((body: Record<string, unknown>) => Reply | Promise<Reply>);

/** Answers the app's calls in component tests by method and path, and lists them in their order. */
export function answerCalls(answers: Record<string, Answer>) {
  const calls: string[] = [];
  globalThis.fetch = jest.fn(async (url: string, init: { method: string; body?: string }) => {
    const call = `${init.method} ${new URL(url).pathname}`;
    calls.push(call);
    const answer = answers[call] ?? {};
    const reply = await (typeof answer === 'function' ? answer(JSON.parse(init.body ?? '{}')) : answer);
    return { status: 200, ok: true, headers: new Map(), text: async () => JSON.stringify({ code: 200, ...reply }) };
  }) as unknown as typeof fetch;
  return calls;
}

export const SEND_CODE = 'POST /verification/api/captcha/app/security/anonymous';
export const CHECK_CODE = 'PATCH /verification/api/captcha';
export const FIND_ACCOUNT = 'GET /account/api/users/accounts';
export const REGISTER = 'POST /account/api/users/accounts';
export const LOG_IN = 'POST /account/api/token';
