import { type RefObject, useEffect, useMemo, useRef, useState } from 'react';
import type { ScrollView } from 'react-native';

import { atNextFrame } from '@/platform/frames';
import { keyboard } from '@/platform/keyboard';
import { useLatest } from '@/service/utils/useLatest';
import type { HomeVeltaProSectionProps } from '@/waitlist/HomeVeltaProSection';

import { type FeedCardFrame, isInView, needsFloatingBack, scrollToClearKeyboard, scrollToReveal } from './feedRules';

const FLIP_SETTLE_MS = 400;
const KEYBOARD_PADDING = 16;
/** The new padding has to be laid out before a field can be scrolled into it. */
const REMEASURE_DELAY_MS = 32;

interface Feed {
  topInset: number;
  viewHeight: number;
  onActiveChange?: (active: boolean) => void;
}

/** What the feed does for the Pro form: it makes room for the keyboard, scrolls to fields, and offers a way back. */
export function useProFormInFeed(scrollRef: RefObject<ScrollView | null>, feed: Feed) {
  const [active, setActive] = useState(false);
  const [flipped, setFlipped] = useState(false);
  const [flipSettled, setFlipSettled] = useState(false);
  const [backNeeded, setBackNeeded] = useState(false);
  const [cardInView, setCardInView] = useState(true);
  const [keyboardPadding, setKeyboardPadding] = useState(0);

  const feedRef = useLatest(feed);
  const offset = useRef(0);
  const isFlipped = useRef(false);
  const cardFrame = useRef<FeedCardFrame | null>(null);
  const keyboardTop = useRef<number | null>(null);
  const close = useRef<(() => void) | null>(null);
  const remeasure = useRef<(() => void) | null>(null);

  useEffect(() => {
    if (!flipped) return;
    const timer = setTimeout(() => setFlipSettled(true), FLIP_SETTLE_MS);
    return () => clearTimeout(timer);
  }, [flipped]);

  useEffect(() => {
    if (!active) return;
    let cancelFrame: (() => void) | undefined;
    let timer: ReturnType<typeof setTimeout> | undefined;
    function cancelRemeasure() {
      cancelFrame?.();
      clearTimeout(timer);
    }
    function forgetKeyboard() {
      keyboardTop.current = null;
      setKeyboardPadding(0);
    }
    const stops = [
      keyboard.onShow((height, top) => {
        keyboardTop.current = top;
        setKeyboardPadding(Math.ceil(height) + KEYBOARD_PADDING);
        cancelRemeasure();
        cancelFrame = atNextFrame(() => {
          timer = setTimeout(() => remeasure.current?.(), REMEASURE_DELAY_MS);
        });
      }),
      keyboard.onHide(forgetKeyboard),
    ];
    return () => {
      stops.forEach((stop) => stop());
      cancelRemeasure();
      forgetKeyboard();
      remeasure.current = null;
    };
  }, [active]);

  // The section keeps these for the feed's whole life.
  const handlers = useMemo(() => {
    function followCard() {
      const { topInset, viewHeight } = feedRef.current;
      setBackNeeded(isFlipped.current && needsFloatingBack(cardFrame.current, offset.current, topInset));
      setCardInView(isInView(cardFrame.current, offset.current, topInset, viewHeight));
    }
    function scrollBy(distance: number) {
      if (distance) scrollRef.current?.scrollTo({ y: Math.max(0, offset.current + distance), animated: true });
    }
    const section: Required<Omit<HomeVeltaProSectionProps, 'onRegisterRefresh' | 'inView'>> = {
      onFormActiveChange(isActive) {
        setActive(isActive);
        feedRef.current.onActiveChange?.(isActive);
      },
      onFormFlipChange(next) {
        isFlipped.current = next;
        setFlipped(next);
        if (!next) setFlipSettled(false);
        followCard();
      },
      onCardFrameChange(frame) {
        cardFrame.current = frame;
        followCard();
      },
      onRegisterCloseForm(closeForm) {
        close.current = closeForm;
      },
      onRegisterInputRemeasure(measure) {
        remeasure.current = measure;
      },
      onEnsureInputVisible(windowY, height) {
        if (keyboardTop.current !== null) scrollBy(scrollToClearKeyboard(windowY, height, keyboardTop.current));
      },
      onRevealField: (windowY) => scrollBy(scrollToReveal(windowY, feedRef.current.topInset)),
    };
    return {
      section,
      followCard,
      closeForm: () => close.current?.(),
      onScrolled(y: number) {
        offset.current = y;
        followCard();
      },
    };
  }, [feedRef, scrollRef]);

  // A window of another size may show the card, or hide it.
  const { followCard, ...forFeed } = handlers;
  useEffect(followCard, [followCard, feed.viewHeight, feed.topInset]);

  return {
    ...forFeed,
    cardInView,
    formActive: active,
    flipSettled,
    keyboardPadding,
    // Above an open keyboard it would cover the field in use.
    backVisible: flipped && backNeeded && keyboardPadding === 0,
  };
}
