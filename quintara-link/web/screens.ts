// One piece of code for both: what two pieces share would be loaded at the start.
export { QuintaraH5Screen } from './QuintaraH5Screen';
export { QuintaraOAuthWebViewScreen } from './QuintaraOAuthWebViewScreen';
