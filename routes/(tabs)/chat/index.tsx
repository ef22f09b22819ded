export { ChatIndexScreen as default } from '@/chat/screen/ChatIndexScreen';
