import { useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react';
import { type NativeScrollEvent, type NativeSyntheticEvent, ScrollView } from 'react-native';

import type { UserScrollViewComponent } from './userScroll';

const ANIMATION_MS = 180;
/** The browser goes on scrolling for a moment after the wheel or the finger has stopped. */
const REST_MS = 150;

interface ScrollTarget {
  x?: number;
  y?: number;
  animated?: boolean;
}

type ScrollElement = Omit<HTMLElement, 'scrollTo'> & {
  scrollTo: (target: ScrollTarget) => void;
  scrollToEnd: (options?: { animated?: boolean }) => void;
};

/** Replaces the browser's smooth scrolling, which takes up to a second. Gives the function that stops it. */
function installScrolling(element: ScrollElement) {
  let frame = 0;
  const stop = () => cancelAnimationFrame(frame);

  element.scrollTo = ({ x = 0, y = 0, animated = true }) => {
    stop();
    element.scrollLeft = x;
    if (!animated) {
      element.scrollTop = y;
      return;
    }
    const from = element.scrollTop;
    const distance = Math.min(y, element.scrollHeight - element.clientHeight) - from;
    const startedAt = performance.now();
    const step = () => {
      const passed = Math.min(1, (performance.now() - startedAt) / ANIMATION_MS);
      element.scrollTop = from + distance * (1 - (1 - passed) ** 3);
      if (passed < 1) frame = requestAnimationFrame(step);
    };
    frame = requestAnimationFrame(step);
  };
  element.scrollToEnd = ({ animated = true } = {}) => element.scrollTo({ y: element.scrollHeight, animated });
  return stop;
}

function watchPerson(element: ScrollElement, onBegin: () => void, onEnd: () => void) {
  let isMoving = false;
  let isTouched = false;
  let rest: ReturnType<typeof setTimeout> | undefined;

  const waitForRest = () => {
    clearTimeout(rest);
    if (!isMoving || isTouched) return;
    rest = setTimeout(() => {
      isMoving = false;
      onEnd();
    }, REST_MS);
  };
  const move = () => {
    if (!isMoving) onBegin();
    isMoving = true;
    waitForRest();
  };

  const controller = new AbortController();
  const listen = <Name extends 'wheel' | 'touchmove' | 'touchend' | 'touchcancel' | 'scroll'>(
    name: Name,
    listener: (event: HTMLElementEventMap[Name]) => void,
  ) => element.addEventListener(name, listener, { passive: true, signal: controller.signal });

  listen('wheel', ({ deltaY }) => {
    const room = element.scrollHeight - element.clientHeight - element.scrollTop;
    // A wheel turned against the end moves nothing.
    if (deltaY < 0 ? element.scrollTop > 0 : deltaY > 0 && room >= 1) move();
  });
  listen('touchmove', () => {
    isTouched = true;
    move();
  });
  const release = () => {
    isTouched = false;
    waitForRest();
  };
  listen('touchend', release);
  listen('touchcancel', release);
  listen('scroll', waitForRest);
  return () => {
    controller.abort();
    clearTimeout(rest);
  };
}

function dragEvent(element: ScrollElement): NativeSyntheticEvent<NativeScrollEvent> {
  const nativeEvent = {
    contentOffset: { x: element.scrollLeft, y: element.scrollTop },
    contentSize: { width: element.scrollWidth, height: element.scrollHeight },
    layoutMeasurement: { width: element.clientWidth, height: element.clientHeight },
    velocity: { x: 0, y: 0 },
  };
  return { nativeEvent } as NativeSyntheticEvent<NativeScrollEvent>;
}

export const UserScrollView: UserScrollViewComponent = function UserScrollView({
  ref,
  onScrollBeginDrag,
  onScrollEndDrag,
  ...props
}) {
  const view = useRef<ScrollView>(null);
  useImperativeHandle(ref, () => view.current!, []);

  const report = useEffectEvent((element: ScrollElement, isBegin: boolean) =>
    (isBegin ? onScrollBeginDrag : onScrollEndDrag)?.(dragEvent(element)),
  );
  useEffect(() => {
    const element = view.current as unknown as ScrollElement;
    const stopAnimation = installScrolling(element);
    const begin = () => {
      stopAnimation();
      report(element, true);
    };
    const stopWatching = watchPerson(element, begin, () => report(element, false));
    return () => {
      stopAnimation();
      stopWatching();
    };
  }, []);

  return <ScrollView {...props} ref={view} />;
};
