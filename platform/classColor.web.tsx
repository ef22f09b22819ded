import type { ComponentProps } from 'react';
import { View } from 'react-native';

import type * as phone from './classColor';

// The browser hands the colour down by itself. Asking it for the value would cost a layout and a colour library.
export const withClassColor: typeof phone.withClassColor = (Icon) =>
  function ClassColored({ className, ...props }) {
    return (
      <View className={className}>
        <Icon {...(props as unknown as ComponentProps<typeof Icon>)} color="currentColor" />
      </View>
    );
  };
