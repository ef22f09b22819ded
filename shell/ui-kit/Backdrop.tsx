import clsx from 'clsx';
import { Pressable, type StyleProp, type ViewStyle } from 'react-native';

export interface BackdropProps {
  onPress: () => void;
  className?: string;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

/** What lies behind a dialog. A press on it closes the dialog; the Tab key and screen readers pass it by. */
export const Backdrop = ({ onPress, className, style, testID = 'modal-backdrop' }: BackdropProps) => (
  <Pressable
    testID={testID}
    aria-hidden
    tabIndex={-1}
    onPress={() => onPress()}
    className={clsx('outline-none', className)}
    style={style}
  />
);
