import { Alert } from 'react-native';

interface AlertButton {
  text: string;
  onPress?: () => void;
  style?: 'default' | 'cancel' | 'destructive';
}

/** `onDismiss` is called when the person leaves the alert without a button. */
export type ShowAlert = (title: string, message: string, buttons: AlertButton[], onDismiss?: () => void) => void;

export const showAlert: ShowAlert = (title, message, buttons, onDismiss) =>
  Alert.alert(title, message, buttons, { cancelable: Boolean(onDismiss), onDismiss });
