import { useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react';
import { View } from 'react-native';

import { localAddress } from './localAddress';
import type { WebViewHandle, WebViewProps } from './webView';

/** Pages of our own making find the phone's message channel under the same name. */
const MESSAGE_CHANNEL = 'window.ReactNativeWebView={postMessage:function(text){parent.postMessage(String(text),"*")}};';

/** Whatever a page without scripts may reach, nothing in it could use it. */
const NO_SCRIPTS = 'allow-same-origin';

const nothing = () => {};
// A frame of another page can be neither stopped nor steered from here.
const HANDLE: WebViewHandle = { goBack: nothing, stopLoading: nothing, injectJavaScript: nothing };

type PageEvent = { nativeEvent: Record<string, unknown> };
type PageEventHandler = ((event: PageEvent) => void) | undefined;

function withScripts(html: string, beforeContent = '') {
  // A script element must not be ended by the text inside it.
  const script = `<script>${(MESSAGE_CHANNEL + beforeContent).replace(/<\/script/gi, '<\\/script')}</script>`;
  return /<head[^>]*>/i.test(html) ? html.replace(/<head[^>]*>/i, (head) => head + script) : script + html;
}

export function WebView(props: WebViewProps) {
  const { source, javaScriptEnabled = true, injectedJavaScriptBeforeContentLoaded, style, testID, ref } = props;
  const frame = useRef<HTMLIFrameElement>(null);
  useImperativeHandle(ref, () => HANDLE, []);

  const html = source && 'html' in source ? source.html : undefined;
  const url = source && 'uri' in source ? source.uri : 'about:blank';
  const page = html ?? url;

  const send = (name: 'onLoadStart' | 'onLoad' | 'onLoadEnd' | 'onMessage', details: Record<string, unknown> = {}) => {
    const handler = props[name] as PageEventHandler;
    handler?.({ nativeEvent: { url, loading: name === 'onLoadStart', title: '', canGoBack: false, ...details } });
  };

  const sendNow = useEffectEvent(send);
  // A page starts once, however often its handlers change.
  useEffect(() => {
    sendNow('onLoadStart');
    const receive = (event: MessageEvent<unknown>) => {
      const fromThisPage = event.source !== null && event.source === frame.current?.contentWindow;
      if (fromThisPage && typeof event.data === 'string') sendNow('onMessage', { data: event.data });
    };
    window.addEventListener('message', receive);
    return () => window.removeEventListener('message', receive);
  }, [page]);

  return (
    <View style={[{ flex: 1 }, style]} testID={testID}>
      <iframe
        key={page}
        ref={frame}
        title="Web page"
        {...(html === undefined
          ? { src: localAddress(url), sandbox: javaScriptEnabled ? undefined : NO_SCRIPTS }
          : {
              srcDoc: javaScriptEnabled ? withScripts(html, injectedJavaScriptBeforeContentLoaded) : html,
              // An origin of its own: scripts that the page loads must not reach the app's storage.
              sandbox: javaScriptEnabled ? 'allow-scripts allow-popups allow-forms' : NO_SCRIPTS,
            })}
        onLoad={() => {
          send('onLoad');
          send('onLoadEnd');
        }}
        style={{ border: 0, width: '100%', height: '100%' }}
      />
    </View>
  );
}
