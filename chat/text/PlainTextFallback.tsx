import type { ReactNode } from 'react';
import { Text } from 'react-native';

import { ErrorBoundary } from '@/shell/ui-kit/ErrorBoundary';

import { type MarkdownTone, nativeBodyStyle, nativeParagraphClass } from './markdown/nativeMdStyles';

interface PlainTextFallbackProps {
  text: string;
  isUser?: boolean;
  isStreaming?: boolean;
  tone?: MarkdownTone;
  children: ReactNode;
}

/** Shows a text as it was written when drawing it throws, so that its chat still opens. */
export const PlainTextFallback = ({ text, isUser = false, isStreaming, tone, children }: PlainTextFallbackProps) => (
  <ErrorBoundary
    testID="message-text"
    // A growing text would fail again at every piece.
    content={isStreaming ? undefined : text}
    fallback={
      <Text
        allowFontScaling={false}
        className={nativeParagraphClass(isUser, false, tone)}
        style={nativeBodyStyle(isUser, tone)}
      >
        {text}
      </Text>
    }
  >
    {children}
  </ErrorBoundary>
);
