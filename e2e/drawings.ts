import type { Page } from '@playwright/test';

/**
 * Counts drawings in React's own reports to its developer tools. The parts are told by their properties,
 * since a release build keeps no names.
 */
export async function countDrawings(page: Page) {
  await page.addInitScript(() => {
    interface Fiber {
      flags: number;
      memoizedProps?: Record<string, unknown> | null;
      alternate: Fiber | null;
      child: Fiber | null;
      sibling: Fiber | null;
    }
    const DRAWN = 1;
    const drawings: Record<string, number> = {};
    const partOf = ({ memoizedProps: props }: Fiber) => {
      if (!props || typeof props !== 'object') return undefined;
      if ('textInputNativeID' in props || ('list' in props && 'input' in props)) return 'screen';
      if ('onMicPress' in props && 'voicePhase' in props) return 'composer';
      if ('cardParams' in props || 'symbols' in props || ('symbol' in props && 'variant' in props)) return 'card';
      if ('onFormFlipChange' in props) return 'proSection';
      if ('onVeltaProFormActiveChange' in props) return 'feed';
      if ('onRegisterRefresh' in props) return 'section';
      if ('stackVisualSv' in props || 'nextLabel' in props || 'releaseTimeMs' in props) return 'hotCard';
      if ('cardPosition' in props) return 'skillCard';
      if ('onBodyPress' in props) return 'page';
      if ('onPrev' in props) return 'footer';
      const message = props.message as { role?: string; message?: string } | undefined;
      return message?.role && `${message.role}: ${message.message?.slice(0, 12)}`;
    };
    const visit = (fiber: Fiber) => {
      const part = fiber.alternate && fiber.flags & DRAWN ? partOf(fiber) : undefined;
      if (part) drawings[part] = (drawings[part] ?? 0) + 1;
      // Whatever was not drawn again still has the same children.
      if (fiber.child === fiber.alternate?.child) return;
      for (let child = fiber.child; child; child = child.sibling) visit(child);
    };
    Object.assign(window, {
      drawings,
      __REACT_DEVTOOLS_GLOBAL_HOOK__: {
        supportsFiber: true,
        inject: () => 1,
        onCommitFiberRoot: (_id: number, root: { current: Fiber }) => visit(root.current),
        onCommitFiberUnmount: () => {},
      },
    });
  });
  return () => page.evaluate(() => ({ ...(window as unknown as { drawings: Record<string, number> }).drawings }));
}

/** Each call of the result tells how often the named parts were drawn since the call before. */
export async function watchDrawings(page: Page, parts: string[]) {
  const drawings = await countDrawings(page);
  let last: Record<string, number> = {};
  return async () => {
    const before = last;
    last = await drawings();
    const counts = parts.map((part) => [part, (last[part] ?? 0) - (before[part] ?? 0)] as const);
    return Object.fromEntries(counts.filter(([, count]) => count > 0));
  };
}

/** Counts how often React has drawn anything at all. */
export async function countAllDrawings(page: Page) {
  await page.addInitScript(() => {
    const hook = { count: 0, supportsFiber: true, inject: () => 1, onCommitFiberRoot: () => void (hook.count += 1) };
    Object.assign(window, { __REACT_DEVTOOLS_GLOBAL_HOOK__: hook });
  });
  return () => page.evaluate<number>('__REACT_DEVTOOLS_GLOBAL_HOOK__.count');
}
