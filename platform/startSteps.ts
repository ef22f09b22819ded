/** Runs the steps of the start one after another. */
export function runStartSteps(...steps: (() => void)[]): void {
  for (const step of steps) step();
}
