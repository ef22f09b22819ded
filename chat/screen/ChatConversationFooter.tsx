import { type Ref, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';

import { aiChatImperativeColor } from '@/chat/text/styles';

/** A lower filler counts as none. */
const LEAST_FILLER = 0.5;

export interface ChatConversationFooterHandle {
  setFillerHeight: (height: number) => void;
}

interface ChatConversationFooterProps {
  ref?: Ref<ChatConversationFooterHandle>;
  lastError?: string | null;
  retryLabel?: string;
  onRetry?: () => void;
  /** Counts only while the handle has set no height. */
  streamFillerHeight?: number;
}

/** Ends the conversation: room for an answer that is on its way, and what went wrong. */
export function ChatConversationFooter({
  ref,
  lastError,
  retryLabel = '',
  onRetry,
  streamFillerHeight = 0,
}: ChatConversationFooterProps) {
  const height = useSharedValue(Math.max(0, streamFillerHeight));
  const isSetByHandle = useRef(false);
  const [isFilled, setFilled] = useState(streamFillerHeight > LEAST_FILLER);

  // Follows every streamed line, so only the appearance of the filler draws the footer again.
  function changeHeight(next: number) {
    height.set(next);
    setFilled(next > LEAST_FILLER);
  }

  useImperativeHandle(ref, () => ({
    setFillerHeight: (wanted) => {
      const next = Math.max(0, wanted);
      isSetByHandle.current = next > LEAST_FILLER;
      changeHeight(next);
    },
  }));

  useLayoutEffect(() => {
    if (streamFillerHeight <= LEAST_FILLER) isSetByHandle.current = false;
    if (isSetByHandle.current) return;
    const next = streamFillerHeight > LEAST_FILLER ? streamFillerHeight : 0;
    height.set(next);
    setFilled(next > 0);
  }, [height, streamFillerHeight]);

  const fillerStyle = useAnimatedStyle(() => ({ height: height.get() }));
  const hasError = Boolean(lastError && onRetry);
  if (!isFilled && !hasError) return null;
  return (
    <View>
      {isFilled && <Animated.View style={fillerStyle} />}
      {lastError && onRetry && <ChatErrorFooter errorMessage={lastError} retryLabel={retryLabel} onRetry={onRetry} />}
    </View>
  );
}

interface ChatErrorFooterProps {
  errorMessage: string;
  retryLabel: string;
  onRetry: () => void;
}

export const ChatErrorFooter = ({ errorMessage, retryLabel, onRetry }: ChatErrorFooterProps) => (
  <View role="alert" className="mt-2 rounded-xl p-3" style={styles.errorBox}>
    <Text className="mb-2 text-[14px] leading-[20px]" style={{ color: '#B83A28' }}>
      {errorMessage}
    </Text>
    <Pressable role="button" onPress={onRetry} hitSlop={8} className="self-start py-1 active:opacity-60">
      <Text className="text-[14px] font-semibold" style={{ color: aiChatImperativeColor.userBubbleText }}>
        {retryLabel}
      </Text>
    </Pressable>
  </View>
);

const styles = StyleSheet.create({
  errorBox: {
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: 'rgba(224,53,53,0.28)',
    backgroundColor: 'rgba(224,53,53,0.08)',
  },
});
