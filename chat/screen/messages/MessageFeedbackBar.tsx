import { Pressable, View } from 'react-native';

import type { BotMessageBlock } from '@/chat/engine/blocks';
import { aiChatImperativeColor } from '@/chat/text/styles';
import type { LikeOrDislikeType } from '@/service/api/enums';

import { ThumbIcon } from './messageIcons';

export type FeedbackHandler = (chatId: string, blockId: string, feedback: `${LikeOrDislikeType}`) => void;

interface MessageFeedbackBarProps {
  message: BotMessageBlock;
  chatId: string;
  onFeedback: FeedbackHandler;
}

const THUMBS = [
  { label: 'Like', value: 'positive' },
  { label: 'Dislike', value: 'negative' },
] as const;

export const MessageFeedbackBar = ({ message, chatId, onFeedback }: MessageFeedbackBarProps) => (
  <View className="mt-2 -ml-[5px] flex-row items-center gap-3">
    {THUMBS.map(({ label, value }) => {
      const isGiven = message.feedback === value;
      return (
        <Pressable
          key={value}
          role="button"
          aria-label={label}
          disabled={isGiven}
          hitSlop={6}
          onPress={() => message.blockId && onFeedback(chatId, message.blockId, value)}
          className="h-7 w-7 items-center justify-center rounded-[6px] active:bg-black/5"
        >
          <ThumbIcon
            down={value === 'negative'}
            filled={isGiven}
            color={isGiven ? '#000000' : aiChatImperativeColor.iconMuted}
          />
        </Pressable>
      );
    })}
  </View>
);
