export { ChatHistoryDrawerContent } from './ChatHistoryDrawerContent';
export { ChatHistoryTabBootstrap } from './ChatHistoryTabBootstrap';
export { HomeChatDrawerProvider, useHomeChatDrawer } from './HomeChatDrawerProvider';
