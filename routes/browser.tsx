export { BrowserModalScreen as default } from '@/shell/webview/BrowserScreen';
