// The sheet's own field only looks after the phone's keyboard, and fails in a browser when it loses the focus.
export { TextInput as BottomSheetTextInput } from 'react-native';
