import { playService, type ReceivedCall } from '@/service/testService';

import { useQuintaraBindStore } from './bindStore';

type Answer = object | ((call: ReceivedCall) => unknown);

export const LINKED = { authorized: true, master_account_id: '880001', profile: { nickname: 'Ann' } };
export const reply = (data?: object) => ({ code: 200, data });

/** For tests: plays the link service by the last part of each path, and lists its calls with their queries. */
export function playLinkService(answers: Partial<Record<'status' | 'switch-live' | 'revoke', Answer>>) {
  const calls: string[] = [];
  playService((call) => {
    const name = call.path.split('/').at(-1) as keyof typeof answers;
    calls.push([name, String(call.query)].filter(Boolean).join('?'));
    const answer = answers[name] ?? reply();
    return typeof answer === 'function' ? answer(call) : answer;
  });
  return calls;
}

/** A reply that comes when the test says so. */
export function lateReply() {
  let send: (body: object) => void = () => {};
  const sent = new Promise((resolve) => (send = resolve));
  return { answer: () => sent, send };
}

export function startWithLink(link: Partial<ReturnType<typeof useQuintaraBindStore.getState>> = {}) {
  useQuintaraBindStore.getState().reset();
  useQuintaraBindStore.setState({ hydrated: true, ...link });
}

export const settle = () => new Promise((resolve) => setTimeout(resolve));
