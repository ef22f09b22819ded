import { use } from 'react';
import { Text, type TextStyle } from 'react-native';

import { useIsDarkMode } from '@/shell/ui-kit/theme';
import { isWebAddress } from '@/shell/webview/webAddress';

import { leadsSomewhere, openLink } from '../openLink';
import { aiChatImperativeColor, CHAT_MD_CLASS } from '../styles';
import { type LinkHandler, MarkdownToneContext, StreamingFadeContext } from './blockViews';
import type { MarkdownNode } from './mdast';
import { NativeMarkdownLink } from './NativeMarkdownLink';
import {
  LINK_PRESSED_COLOR,
  nativeBodyStyle,
  nativeEmphasisProps,
  nativeLinkProps,
  nativeStrongProps,
} from './nativeMdStyles';
import { StreamingTextTail } from './StreamingTextTail';

export function useUserColor(isUser: boolean): TextStyle | undefined {
  const isDark = useIsDarkMode();
  if (!isUser) return undefined;
  return { color: isDark ? aiChatImperativeColor.userBubbleTextDark : aiChatImperativeColor.userBubbleText };
}

interface InlineProps {
  onLinkPress?: LinkHandler;
  isUser?: boolean;
  inEmphasis?: boolean;
}

export const InlineNodes = ({ parent, ...rest }: InlineProps & { parent: MarkdownNode }) =>
  parent.children?.map((node, index) => <InlineNode key={index} node={node} {...rest} />);

export function InlineNode({
  node,
  onLinkPress,
  isUser = false,
  inEmphasis = false,
}: InlineProps & { node: MarkdownNode }) {
  const tone = use(MarkdownToneContext);
  const fade = use(StreamingFadeContext);
  const userColor = useUserColor(isUser);
  const nested = (emphasised = inEmphasis) => (
    <InlineNodes parent={node} onLinkPress={onLinkPress} isUser={isUser} inEmphasis={emphasised} />
  );

  switch (node.type) {
    case 'text':
      return fade.enabled && fade.lastTextNode === node ? <StreamingTextTail value={node.value ?? ''} /> : node.value;
    case 'strong': {
      const { className, style } = nativeStrongProps(inEmphasis, isUser, tone);
      return (
        <Text allowFontScaling={false} className={className} style={[style, userColor]}>
          {nested()}
        </Text>
      );
    }
    case 'emphasis': {
      const { className, style } = nativeEmphasisProps(isUser, tone);
      return (
        <Text allowFontScaling={false} className={className} style={[style, userColor]}>
          {nested(true)}
        </Text>
      );
    }
    case 'delete':
    case 'mark':
      return (
        <Text
          allowFontScaling={false}
          className={node.type === 'mark' ? CHAT_MD_CLASS.mark : CHAT_MD_CLASS.del}
          style={[nativeBodyStyle(isUser, tone), userColor]}
        >
          {nested()}
        </Text>
      );
    case 'inlineCode':
      return (
        <Text allowFontScaling={false} className={CHAT_MD_CLASS.inlineCode}>
          {node.value}
        </Text>
      );
    case 'sup':
    case 'sub':
      return (
        <Text allowFontScaling={false} className="text-[10px] leading-[16px] text-chat-mute">
          {nested(false)}
        </Text>
      );
    case 'link': {
      const url = node.url ?? '';
      if (!(isUser ? isWebAddress : leadsSomewhere)(url)) return nested();
      return (
        <NativeMarkdownLink
          {...nativeLinkProps(tone)}
          pressedColor={LINK_PRESSED_COLOR[tone]}
          onPress={() => (onLinkPress ?? openLink)(url)}
        >
          {nested()}
        </NativeMarkdownLink>
      );
    }
    case 'break':
      return <Text>{'\n'}</Text>;
    default:
      return null;
  }
}
