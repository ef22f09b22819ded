import { renderRouter, screen } from 'expo-router/testing-library';

import { muteConsole } from '@/service/testConsole';

import { FullScreenWebBrowser } from './FullScreenWebBrowser';

jest.mock('react-native-webview', () => {
  const { Component } = require('react') as typeof import('react');
  class WebView extends Component {
    stopLoading() {}
    render() {
      return null;
    }
  }
  return { WebView };
});

test.each([
  ['https://broker.example/next', true],
  ['https://elsewhere.example/', false],
  ['file:///data/secrets', false],
])('a page that goes to %s may load it: %s', (url, allowed) => {
  muteConsole();
  const uri = 'https://broker.example/';
  renderRouter({
    index: () => (
      <FullScreenWebBrowser uri={uri} onShouldStartUrl={(address) => address.startsWith(uri)} onClose={() => {}} />
    ),
  });
  const page = screen.root.find(({ props }) => 'onShouldStartLoadWithRequest' in props);
  expect(page.props.onShouldStartLoadWithRequest({ url, isTopFrame: true })).toBe(allowed);
});
