import { Pressable, StyleSheet } from 'react-native';

/** Dims the screen behind a preview; a press on it closes the preview. */
export const Backdrop = ({ label, onPress }: { label: string; onPress: () => void }) => (
  <Pressable
    role="button"
    accessibilityLabel={label}
    onPress={onPress}
    className="outline-none web:backdrop-blur-md"
    style={[StyleSheet.absoluteFill, { backgroundColor: 'rgba(10,10,12,0.62)' }]}
  />
);
