export { ChatHistoryDrawerContent } from './drawer/ChatHistoryDrawerContent';
export { ChatHistoryTabBootstrap } from './ChatHistoryTabBootstrap';
export { HomeChatDrawerProvider, useHomeChatDrawer } from './HomeChatDrawerProvider';
