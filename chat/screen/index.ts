export { useHomeChatDrawer } from '@/history/HomeChatDrawerProvider';

export { AssistantMessage } from './messages/AssistantMessage';
export { ChatLayeredLayout } from './ChatLayeredLayout';
export { DarizidThinkingLoader } from '@/shell/ui-kit/DarizidThinkingLoader';
export { LIST_BOTTOM_GAP, useChatScrollMetrics, useFloatingHeaderInset } from './scroll/insets';
export { MessageFeedbackBar } from './messages/MessageFeedbackBar';
export { ThinkingProcessCard } from './thinking/ThinkingProcessCard';
export { ThinkingStepRow } from './thinking/ThinkingStepRow';
export { ThinkingMarkdown, ToolProcessDetail } from './thinking/ToolProcessDetail';
export { UserMessage } from './messages/UserMessage';
export { UserMessageAttachments } from './messages/UserMessageAttachments';
export { resolveUserMessageMenuPlacement } from './messages/userMessageMenu';
export { VeltaChatBody } from './VeltaChatBody';
