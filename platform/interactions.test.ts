import { beginTransition, runAfterTransitions } from './interactions';

test('callbacks wait for the end of a transition, and each can be given up on its own', () => {
  jest.useFakeTimers();
  const ran: string[] = [];
  const scroll = () => ran.push('scroll');
  const arrive = beginTransition();
  const givenUp = runAfterTransitions(scroll);
  runAfterTransitions(scroll);
  givenUp();
  runAfterTransitions(() => giveUpFocus());
  const giveUpFocus = runAfterTransitions(() => ran.push('focus'));
  jest.advanceTimersByTime(500);
  expect(ran).toEqual([]);

  arrive();
  jest.runAllTimers();
  expect(ran).toEqual(['scroll']);
  jest.useRealTimers();
});
