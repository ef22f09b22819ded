export { BrowserPageScreen as default } from '@/shell/webview/BrowserScreen';
