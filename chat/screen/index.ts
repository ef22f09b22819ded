export { useHomeChatDrawer } from '@/history/HomeChatDrawerProvider';

export { AssistantMessage } from './AssistantMessage';
export { ChatLayeredLayout } from './ChatLayeredLayout';
export { DarizidThinkingLoader } from './DarizidThinkingLoader';
export { LIST_BOTTOM_GAP, useChatScrollMetrics, useFloatingHeaderInset } from './insets';
export { MessageFeedbackBar } from './MessageFeedbackBar';
export { ThinkingProcessCard } from './ThinkingProcessCard';
export { ThinkingStepRow } from './ThinkingStepRow';
export { ThinkingMarkdown, ToolProcessDetail } from './ToolProcessDetail';
export { UserMessage } from './UserMessage';
export { UserMessageAttachments } from './UserMessageAttachments';
export { resolveUserMessageMenuPlacement } from './userMessageMenu';
export { VeltaChatBody } from './VeltaChatBody';
