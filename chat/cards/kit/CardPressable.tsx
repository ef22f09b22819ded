import { Pressable, type PressableProps, type PressableStateCallbackType } from 'react-native';

const dimWhilePressed = ({ pressed }: PressableStateCallbackType) => ({ opacity: pressed ? 0.95 : 1 });

/** A whole card that can be pressed. */
export const CardPressable = (props: Omit<PressableProps, 'style'>) => <Pressable {...props} style={dimWhilePressed} />;

/** A card stands alone at full width, or is one of several in a carousel. */
export type CardVariant = 'single' | 'multi';
