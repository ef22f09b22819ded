import { useRef, useState } from 'react';

/** Runs one piece of work at a time. A second press is refused even before the screen has been drawn as busy. */
export function useSingleRun() {
  const running = useRef(false);
  const [busy, setBusy] = useState(false);

  async function run(work: () => Promise<void>) {
    if (running.current) return;
    running.current = true;
    setBusy(true);
    await work().finally(() => {
      running.current = false;
      setBusy(false);
    });
  }

  return { busy, run, isRunning: () => running.current };
}
