import type * as phone from './startSteps';

// Each step is a task of its own: what one has asked for can arrive before the next is done. Besides, an error that
// is thrown and caught while the script itself still runs makes the browser parse all of it a second time.
export const runStartSteps: typeof phone.runStartSteps = (...steps) => {
  const { port1, port2 } = new MessageChannel();
  port1.onmessage = ({ data }) => steps[data as number]?.();
  steps.forEach((_, index) => port2.postMessage(index));
};
