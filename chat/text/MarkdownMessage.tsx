import { memo } from 'react';

import { useNativeCardContext } from '@/chat/cards/context';
import { type ChatCardRef, renderNativeCard } from '@/chat/cards/renderNativeCard';
import { chatCardIdFromParams, chatCardPositions, ChatCardTrackScope, toChatCardType } from '@/chat/cards/tracking';

import { isBlankText } from './growingText';
import { ChatMarkdownBody } from './markdown/ChatMarkdownBody';
import type { MarkdownTone } from './markdown/nativeMdStyles';
import { type MessageText, readMessage } from './messageText';
import { PlainTextFallback } from './PlainTextFallback';
import { useSuccessive } from './useSuccessive';

export { stripIncompleteStreamingMarkers } from './streamingText';
export { ChatMarkdownBody, QuintaraAccountProvider } from './markdown/ChatMarkdownBody';

interface MarkdownMessageProps {
  content: string;
  isUser?: boolean;
  blockId?: string;
  userId?: string;
  isLastBlock?: boolean;
  deeplinkMode?: 'link' | 'text';
  isStreaming?: boolean;
  /** The person stopped the answer in this text. */
  isStopped?: boolean;
  tone?: MarkdownTone;
  /** Space that is already left above the message. */
  leadingGap?: number;
  onLinkPress?: (url: string) => void;
}

const COMPARED: (keyof MarkdownMessageProps)[] = [
  'content',
  'isUser',
  'deeplinkMode',
  'isStreaming',
  'isStopped',
  'tone',
  'leadingGap',
  'onLinkPress',
  'blockId',
  'userId',
  'isLastBlock',
];

export const markdownMessagePropsEqual = (before: MarkdownMessageProps, after: MarkdownMessageProps): boolean =>
  COMPARED.every((name) => Object.is(before[name], after[name]));

/** Takes plain values only, so that text streaming in behind a card does not draw it again. */
const MessageCard = memo(function MessageCard({ position, ...card }: ChatCardRef & { position?: number }) {
  const { chatId } = useNativeCardContext();
  const scope = {
    card_type: toChatCardType(card.cardType),
    card_id: chatCardIdFromParams(card.cardType, card.cardParams),
    conversation_id: chatId || undefined,
    block_id: card.blockId || undefined,
    card_position: position,
  };
  return <ChatCardTrackScope value={scope}>{renderNativeCard(card)}</ChatCardTrackScope>;
});

function MessageSegments({
  content,
  isUser = false,
  blockId = '',
  userId,
  isLastBlock,
  deeplinkMode = 'link',
  isStreaming = false,
  isStopped = false,
  tone = 'default',
  leadingGap,
  onLinkPress,
}: MarkdownMessageProps) {
  const { segments } = useSuccessive<MessageText>([content, isUser, isStreaming, isStopped, deeplinkMode], (previous) =>
    readMessage(content, { isUser, isStreaming, isStopped, deeplinkMode }, previous),
  );
  const positions = chatCardPositions(segments);
  const lastTextIndex = segments.findLastIndex((segment) => segment.kind === 'text' && !isBlankText(segment));

  return segments.map((segment, index) => {
    if (segment.kind === 'text') {
      if (isBlankText(segment)) return null;
      return (
        <ChatMarkdownBody
          key={`md-${index}`}
          content={segment.value}
          segment={segment}
          isUser={isUser}
          isStreaming={isStreaming && index === lastTextIndex}
          tableStreaming={isStreaming}
          tone={tone}
          onLinkPress={onLinkPress}
          leadingGap={index === 0 ? leadingGap : undefined}
        />
      );
    }
    const { cardType, cardParams } = segment;
    return (
      <MessageCard
        key={`card-${index}-${cardType}`}
        blockId={blockId}
        cardType={cardType}
        cardParams={cardParams}
        userId={userId}
        isLastBlock={isLastBlock}
        position={positions.get(index)}
      />
    );
  });
}

/** The text of one message: markdown, and the cards that stand in it. */
export const MarkdownMessage = memo(function MarkdownMessage(props: MarkdownMessageProps) {
  const { content, isUser, isStreaming, tone } = props;
  return (
    <PlainTextFallback text={content} isUser={isUser} isStreaming={isStreaming} tone={tone}>
      <MessageSegments {...props} />
    </PlainTextFallback>
  );
}, markdownMessagePropsEqual);
