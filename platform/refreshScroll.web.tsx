import { useEffect, useEffectEvent, useRef } from 'react';
import { ActivityIndicator, View } from 'react-native';

import type { RefreshControlView } from './refreshScroll';

const PULL_DISTANCE = 64;
/** Wheel events closer together than this belong to one turn of the wheel. */
const WHEEL_PAUSE_MS = 200;

/** Watches for a pull with the mouse or a finger, or a turn of the wheel, that begins at the top. */
function watchPulls(scroller: Element, onPull: () => void) {
  const atTop = () => scroller.scrollTop <= 0;
  let pullStart: number | undefined;
  const begin = (y?: number) => {
    pullStart = atTop() ? y : undefined;
  };
  const end = (y?: number) => {
    if (pullStart !== undefined && y !== undefined && atTop() && y - pullStart >= PULL_DISTANCE) onPull();
    pullStart = undefined;
  };

  let turned = 0;
  let lastTurn = -Infinity;
  const turn = ({ deltaY, timeStamp }: WheelEvent) => {
    if (timeStamp - lastTurn > WHEEL_PAUSE_MS) turned = atTop() ? 0 : Infinity;
    lastTurn = timeStamp;
    const before = turned;
    turned -= deltaY;
    if (before < PULL_DISTANCE && turned >= PULL_DISTANCE) onPull();
  };

  const controller = new AbortController();
  const options = { passive: true, signal: controller.signal };
  scroller.addEventListener('mousedown', (event) => begin((event as MouseEvent).clientY), options);
  window.addEventListener('mouseup', ({ clientY }) => end(clientY), options);
  // A finger's pointer events end when the browser begins to scroll; its touch events go on.
  scroller.addEventListener('touchstart', (event) => begin((event as TouchEvent).touches[0]?.clientY), options);
  scroller.addEventListener('touchend', (event) => end((event as TouchEvent).changedTouches[0]?.clientY), options);
  scroller.addEventListener('wheel', (event) => turn(event as WheelEvent), options);
  return () => controller.abort();
}

export const RefreshControl: RefreshControlView = function RefreshControl(props) {
  const { refreshing, onRefresh, enabled = true, tintColor, progressViewOffset = 0, style, children } = props;
  const host = useRef<View>(null);
  const pulled = useEffectEvent(() => {
    if (enabled && !refreshing) onRefresh?.();
  });
  useEffect(() => {
    const scroller = (host.current as unknown as Element | null)?.firstElementChild;
    return scroller ? watchPulls(scroller, () => pulled()) : undefined;
  }, []);

  return (
    <View ref={host} style={style}>
      {children}
      {refreshing && (
        <ActivityIndicator
          aria-label="Refreshing"
          color={tintColor}
          style={{ position: 'absolute', top: 12 + progressViewOffset, alignSelf: 'center', pointerEvents: 'none' }}
        />
      )}
    </View>
  );
};
