import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { aiChatImperativeColor } from '@/chat/text/styles';

const BLOCK_HEIGHTS = [80, 64, 80];

/** Lies over the messages until they are there and the list stands at its end. */
export const ChatLoadingMask = ({ topInset }: { topInset: number }) => (
  <View
    role="progressbar"
    aria-label="Loading"
    className="bg-page px-4"
    style={[StyleSheet.absoluteFill, { pointerEvents: 'none', paddingTop: topInset + 24 }]}
  >
    <View className="mb-4 h-4 w-28 rounded-full bg-sunken" />
    <View className="gap-3">
      {BLOCK_HEIGHTS.map((height, index) => (
        <View key={index} className="rounded-2xl bg-sunken" style={{ height }} />
      ))}
    </View>
    <ActivityIndicator size="small" color={aiChatImperativeColor.brand} className="mt-6 self-center" />
  </View>
);
