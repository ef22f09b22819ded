import { Dimensions } from 'react-native';

/** How high the app may draw, behind the system's bars too. */
export const readScreenHeight = (): number => Dimensions.get('screen').height;
