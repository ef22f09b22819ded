export { ChatSessionScreen as default } from '@/chat/screen/ChatSessionScreen';
