export interface KeyboardFacility {
  isVisible(): boolean;
  /** 0 while it is hidden. */
  height(): number;
  dismiss(): void;
  /** `top` is the keyboard's upper edge on the screen. */
  onShow(listener: (height: number, top: number) => void): () => void;
  /** May report one hiding twice: the system and the tracking views tell it separately. */
  onHide(listener: () => void): () => void;
  /** The height that each movement leads to, told at its start and at its end. */
  onMove(listener: (height: number) => void): () => void;
}

// Loaded at first use, so that the rules around the keyboard also load in plain Node.
const system = () => (require('react-native') as typeof import('react-native')).Keyboard;
const tracking = () =>
  (require('react-native-keyboard-controller') as typeof import('react-native-keyboard-controller')).KeyboardEvents;

export const keyboard: KeyboardFacility = {
  isVisible: () => system().isVisible(),
  height: () => (system().isVisible() ? (system().metrics()?.height ?? 0) : 0),
  dismiss: () => system().dismiss(),
  onShow: (listener) => {
    const subscription = system().addListener('keyboardDidShow', ({ endCoordinates }) =>
      listener(endCoordinates.height, endCoordinates.screenY),
    );
    return () => subscription.remove();
  },
  onHide: (listener) => {
    const subscriptions = [
      tracking().addListener('keyboardDidHide', listener),
      system().addListener('keyboardDidHide', listener),
    ];
    return () => subscriptions.forEach((subscription) => subscription?.remove());
  },
  onMove: (listener) => {
    const open = ({ height }: { height: number }) => listener(height);
    const close = () => listener(0);
    const subscriptions = [
      tracking().addListener('keyboardWillShow', open),
      tracking().addListener('keyboardDidShow', open),
      tracking().addListener('keyboardWillHide', close),
      tracking().addListener('keyboardDidHide', close),
    ];
    return () => subscriptions.forEach((subscription) => subscription?.remove());
  },
};

/** The `keyboardDismissMode` of a list that the app itself scrolls to the field in use. */
export const DISMISS_ON_DRAG_ONLY: 'on-drag' | 'none' = 'on-drag';
