import { useWindowDimensions } from 'react-native';

import type * as phone from './appWidth';

// The safe area's frame does not follow the window here.
export const useAppWidth: typeof phone.useAppWidth = () => useWindowDimensions().width;
