import { BackHandler } from 'react-native';

/** The handler of the newest listener is asked first; `true` means that it has dealt with the press. */
export type OnBackPress = (handler: () => boolean) => () => void;

export const onBackPress: OnBackPress = (handler) => {
  const subscription = BackHandler.addEventListener('hardwareBackPress', handler);
  return () => subscription.remove();
};
