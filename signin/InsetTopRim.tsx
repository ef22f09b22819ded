import { LinearGradient } from 'expo-linear-gradient';

/** A fine highlight along the top edge of a raised shape. */
export const InsetTopRim = ({ color }: { color: string }) => (
  <LinearGradient
    colors={[color, 'rgba(255,255,255,0)']}
    style={{ position: 'absolute', top: 0, left: 0, right: 0, height: 1, zIndex: 1, pointerEvents: 'none' }}
  />
);
