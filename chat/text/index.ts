export { clsx as cn } from 'clsx';

export { getLastUserMessageForRetry } from '@/chat/engine/blocks';

export { closeIncompleteInlineMarkdown } from './completion';
export {
  extractUserMessageStructuredRefs,
  indexOfRestorableLabel,
  restoreUserMessageStructuredRefs,
  toUserEditableMessageText,
} from './editableText';
export { escapeSingleDollars, latexToPlainText, normalizeLatexMath } from './latex';
export { advanceFadeTrack, buildFadeSpans, FADE_MS, fadeOpacityAt } from './markdown/fade';
export { ChatMarkdownBody, MarkdownMessage, QuintaraAccountProvider } from './MarkdownMessage';
export {
  CARD_MARKER_REGEX,
  DEEPLINK_MARKER_REGEX,
  deeplinkPayloadToLabel,
  deeplinkPayloadToUrl,
  expandDeeplinkMarkers,
  isBlankMarkdownTextNode,
  isQuintaraFlowCardLink,
  meaningfulMarkdownChildren,
  parseBindBrokerLink,
  parseCardIdList,
  parseQuintaraFlowCardVariant,
  QUINTARA_FLOW_CARD_I18N,
  QUINTARA_FLOW_CARD_KEY,
  splitContentByCards,
} from './markers';
export {
  aiChatImperativeColor,
  CHAT_MARKDOWN_COLORS,
  CHAT_MARKDOWN_TYPOGRAPHY,
  CHAT_MD_CLASS,
  chatBubbleClass,
  getChatBodyTypographyClass,
} from './styles';
