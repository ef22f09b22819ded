let settled = false;
const waiters = new Set<() => void>();

/** From now on there is no point in waiting for an invite code from the attribution service. */
export function markAppsFlyerAttributionSettled() {
  settled = true;
  waiters.forEach((wake) => wake());
}

export const isAttributionSettled = () => settled;

export async function waitForAttributionSettle(ms: number): Promise<void> {
  if (settled) return;
  await new Promise<void>((resolve) => {
    const timer = setTimeout(wake, ms);
    function wake() {
      clearTimeout(timer);
      waiters.delete(wake);
      resolve();
    }
    waiters.add(wake);
  });
}
