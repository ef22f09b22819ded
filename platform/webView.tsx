import type { ComponentType, Ref } from 'react';
import { WebView as NativeWebView, type WebViewProps as NativeWebViewProps } from 'react-native-webview';

/** What a screen can ask a web page to do. Tests and the browser build may lack some of it. */
export interface WebViewHandle {
  goBack(): void;
  stopLoading(): void;
  injectJavaScript(script: string): void;
  clearCache?(includeDiskFiles: boolean): void;
  clearHistory?(): void;
  clearFormData?(): void;
}

export type WebViewProps = NativeWebViewProps & { ref?: Ref<WebViewHandle> };

/** Pages report by `window.ReactNativeWebView.postMessage`. */
export const WebView = NativeWebView as unknown as ComponentType<WebViewProps>;
