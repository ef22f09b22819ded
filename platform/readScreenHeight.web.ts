import { Dimensions } from 'react-native';

import type * as phone from './readScreenHeight';

/** Around a browser's window lies nothing of the app's. */
export const readScreenHeight: typeof phone.readScreenHeight = () => Dimensions.get('window').height;
