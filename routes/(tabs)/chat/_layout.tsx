export { ChatStackLayout as default } from '@/chat/screen/ChatStackLayout';
