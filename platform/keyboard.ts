import { Keyboard } from 'react-native';
import { KeyboardEvents } from 'react-native-keyboard-controller';

export interface KeyboardFacility {
  isVisible(): boolean;
  /** 0 while it is hidden. */
  height(): number;
  dismiss(): void;
  onShow(listener: (height: number) => void): () => void;
  /** May report one hiding twice: the system and the tracking views tell it separately. */
  onHide(listener: () => void): () => void;
  /** The height that each movement leads to, told at its start and at its end. */
  onMove(listener: (height: number) => void): () => void;
}

export const keyboard: KeyboardFacility = {
  isVisible: () => Keyboard.isVisible(),
  height: () => (Keyboard.isVisible() ? (Keyboard.metrics()?.height ?? 0) : 0),
  dismiss: () => Keyboard.dismiss(),
  onShow: (listener) => {
    const subscription = Keyboard.addListener('keyboardDidShow', ({ endCoordinates }) =>
      listener(endCoordinates.height),
    );
    return () => subscription.remove();
  },
  onHide: (listener) => {
    const subscriptions = [
      KeyboardEvents.addListener('keyboardDidHide', listener),
      Keyboard.addListener('keyboardDidHide', listener),
    ];
    return () => subscriptions.forEach((subscription) => subscription?.remove());
  },
  onMove: (listener) => {
    const open = ({ height }: { height: number }) => listener(height);
    const close = () => listener(0);
    const subscriptions = [
      KeyboardEvents.addListener('keyboardWillShow', open),
      KeyboardEvents.addListener('keyboardDidShow', open),
      KeyboardEvents.addListener('keyboardWillHide', close),
      KeyboardEvents.addListener('keyboardDidHide', close),
    ];
    return () => subscriptions.forEach((subscription) => subscription?.remove());
  },
};
