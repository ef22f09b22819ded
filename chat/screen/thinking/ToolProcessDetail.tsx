/*
 * Renders what a step's panel holds: links to the first sources, a line that counts the rest, and
 * the summary as Markdown. The Markdown part is exported by itself, for text that may still be
 * growing. Both parts trim their text and render nothing when no content is left.
 */
import { Text, View } from 'react-native';

import type { WebSearchSource } from '@/chat/engine/blocks';
import { MAX_VISIBLE_SOURCES } from '@/chat/engine/thinking/thinkingCard';
import { formatMoreSourcesLabel } from '@/chat/engine/thinking/thinkingLabels';
import { ensureMarkdownHardLineBreaks } from '@/chat/engine/thinking/toolProcess';
import { ChatMarkdownBody } from '@/chat/text/markdown/ChatMarkdownBody';
import { NativeMarkdownLink } from '@/chat/text/markdown/NativeMarkdownLink';
import { PlainTextFallback } from '@/chat/text/PlainTextFallback';
import { THINKING_CARD_COLORS } from '@/chat/text/styles';
import type { AppLocale } from '@/i18n/appLocale';

import { thinkingUiFont } from './ThinkingStepRow';

type LinkHandler = (url: string) => void;

interface ThinkingMarkdownProps {
  content: string;
  isGrowing?: boolean;
  onLinkPress?: LinkHandler;
}

/** Notes and summaries of the thinking panel, in its quiet tone. */
export function ThinkingMarkdown({ content, isGrowing, onLinkPress }: ThinkingMarkdownProps) {
  const text = content.trim();
  if (!text) return null;
  return (
    <PlainTextFallback text={text} isStreaming={isGrowing} tone="thinking">
      <ChatMarkdownBody content={text} tone="thinking" onLinkPress={onLinkPress} />
    </PlainTextFallback>
  );
}

interface ToolProcessDetailProps {
  sources?: WebSearchSource[];
  summary?: string;
  locale: AppLocale;
  onLinkPress?: LinkHandler;
  isDark: boolean;
}

/** What a tool step has found. */
export function ToolProcessDetail({ sources = [], summary = '', locale, onLinkPress, isDark }: ToolProcessDetailProps) {
  const visible = sources.slice(0, MAX_VISIBLE_SOURCES);
  // Counts what lies beyond the cap: if that were 5, 8 sources would give 3. Sources skipped below
  // for lack of a label are not added.
  const hiddenCount = sources.length - visible.length;
  const text = summary.trim();
  if (visible.length === 0 && !text) return null;

  const style = {
    ...thinkingUiFont.regular,
    fontSize: 12,
    lineHeight: 19,
    color: THINKING_CARD_COLORS.faint[isDark ? 'dark' : 'light'],
  };
  return (
    <View className="gap-1">
      {visible.map((source, index) => {
        // A blank title falls back to the address, and a source with neither is left out. One with
        // only a title is still shown, but pressing it does nothing.
        const url = source.url?.trim();
        const label = source.title?.trim() || url;
        if (!label) return null;
        // The index serves as key because two sources may share a title or address.
        return (
          <NativeMarkdownLink
            key={index}
            numberOfLines={1}
            ellipsizeMode="tail"
            style={[style, { textDecorationLine: 'underline' }]}
            onPress={() => url && onLinkPress?.(url)}
          >
            {label}
          </NativeMarkdownLink>
        );
      })}
      {hiddenCount > 0 && (
        <Text allowFontScaling={false} style={style}>
          {formatMoreSourcesLabel(hiddenCount, locale)}
        </Text>
      )}
      {text !== '' && <ThinkingMarkdown content={ensureMarkdownHardLineBreaks(text)} onLinkPress={onLinkPress} />}
    </View>
  );
}
