import type { RegisterHomeRefresh } from '@/home/autoRefresh';
import type { FeedCardFrame } from '@/home/feedRules';

export interface HomeVeltaProSectionProps {
  onRegisterRefresh?: RegisterHomeRefresh;
  /** True as soon as the form opens, false once its closing has settled. */
  onFormActiveChange?: (active: boolean) => void;
  onFormFlipChange?: (flipped: boolean) => void;
  onCardFrameChange?: (frame: FeedCardFrame | null) => void;
  /** Gets the way back while the form is open. */
  onRegisterCloseForm?: (close: (() => void) | null) => void;
  /** Gets, from the field with the focus, a way to make it report its place again. */
  onRegisterInputRemeasure?: (remeasure: (() => void) | null) => void;
  /** Asks to keep a field above the keyboard. */
  onEnsureInputVisible?: (windowY: number, height: number) => void;
  /** Asks to scroll a field up under the header. */
  onRevealField?: (windowY: number, height: number) => void;
}

/** The waitlist for Velta Pro on home. */
export function HomeVeltaProSection(_props: HomeVeltaProSectionProps) {
  return null;
}
