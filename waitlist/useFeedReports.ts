import { useEffect, useEffectEvent, useRef } from 'react';
import type { LayoutChangeEvent, LayoutRectangle } from 'react-native';

import type { HomeRefresher, RegisterHomeRefresh } from '@/home/autoRefresh';
import type { FeedCardFrame } from '@/home/feedRules';

import { VELTA_PRO_CLOSE_SETTLE_MS } from './card/cardMotion';

export interface FeedListeners {
  onRegisterRefresh?: RegisterHomeRefresh;
  /** True as soon as the form opens, false once its closing has settled. */
  onFormActiveChange?: (active: boolean) => void;
  onFormFlipChange?: (flipped: boolean) => void;
  onCardFrameChange?: (frame: FeedCardFrame | null) => void;
  /** Gets the way back while the form is open. */
  onRegisterCloseForm?: (close: (() => void) | null) => void;
}

interface Section {
  flipped: boolean;
  reload: HomeRefresher;
  goBack: () => void;
}

/** Keeps the feed informed of the section. Gives the layout handlers from which it learns where the card stands. */
export function useFeedReports(listeners: FeedListeners, { flipped, reload, goBack }: Section) {
  const { onRegisterRefresh, onFormActiveChange, onFormFlipChange, onCardFrameChange, onRegisterCloseForm } = listeners;

  useEffect(() => {
    onRegisterRefresh?.(reload);
  }, [onRegisterRefresh, reload]);

  useEffect(() => {
    onRegisterCloseForm?.(flipped ? goBack : null);
  }, [onRegisterCloseForm, flipped, goBack]);

  const active = useRef(false);
  const reportFlip = useEffectEvent(() => onFormFlipChange?.(flipped));
  const reportActive = useEffectEvent((isActive: boolean) => {
    active.current = isActive;
    onFormActiveChange?.(isActive);
  });
  useEffect(() => {
    reportFlip();
    if (flipped || !active.current) {
      reportActive(flipped);
      return;
    }
    const timer = setTimeout(() => reportActive(false), VELTA_PRO_CLOSE_SETTLE_MS);
    return () => clearTimeout(timer);
  }, [flipped]);

  const reportRemoval = useEffectEvent(() => {
    onFormActiveChange?.(false);
    onCardFrameChange?.(null);
    onRegisterCloseForm?.(null);
  });
  useEffect(() => () => reportRemoval(), []);

  // No state: the card's height changes with every frame of a turn.
  const sectionTop = useRef(0);
  const card = useRef<LayoutRectangle>(null);
  function reportFrame() {
    if (card.current) onCardFrameChange?.({ top: sectionTop.current + card.current.y, height: card.current.height });
  }
  return {
    onSectionLayout({ nativeEvent }: LayoutChangeEvent) {
      sectionTop.current = nativeEvent.layout.y;
      reportFrame();
    },
    onCardLayout({ nativeEvent }: LayoutChangeEvent) {
      card.current = nativeEvent.layout;
      reportFrame();
    },
  };
}
