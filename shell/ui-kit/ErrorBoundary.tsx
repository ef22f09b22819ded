import { Component, type ErrorInfo, type ReactNode } from 'react';
import { Text, View } from 'react-native';

import type { AppLocale } from '@/i18n/appLocale';
import { useLocaleStore } from '@/i18n/localeStore';
import { log2sentry } from '@/session/diagnostics/diagnostics';

import { ActionButton } from './ActionButton';

const TEXTS: Record<AppLocale, { sentence: string; retry: string; home: string }> = {
  en: { sentence: 'Something went wrong.', retry: 'Try again', home: 'Back to home' },
  'zh-Hans': { sentence: '出了点问题。', retry: '重试', home: '返回首页' },
  'zh-Hant': { sentence: '發生了一點問題。', retry: '重試', home: '返回首頁' },
};

interface ErrorBoundaryProps {
  /** Of the notice; it also names the place in the report. */
  testID: string;
  /** With it the notice's button leads home; without it the same piece is drawn again. */
  goHome?: () => void;
  /** Stands in place of the notice. */
  fallback?: ReactNode;
  /** What is drawn, as a plain value. Another one gets a try of its own. */
  content?: unknown;
  children: ReactNode;
}

interface ErrorBoundaryState {
  failed: boolean;
  content?: unknown;
}

/** A throw while drawing costs the piece inside, which gives way to its fallback, or to a notice with a way out. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, ErrorBoundaryState> {
  state: ErrorBoundaryState = { failed: false, content: this.props.content };

  static getDerivedStateFromError() {
    return { failed: true };
  }

  static getDerivedStateFromProps({ content }: ErrorBoundaryProps, state: ErrorBoundaryState) {
    return Object.is(content, state.content) ? null : { failed: false, content };
  }

  componentDidCatch(error: unknown, { componentStack }: ErrorInfo) {
    log2sentry(error, 'error', { boundary: this.props.testID, componentStack });
  }

  render() {
    const { testID, goHome, fallback, children } = this.props;
    if (!this.state.failed) return children;
    if (fallback !== undefined) return fallback;
    const drawAgain = () => this.setState({ failed: false }, goHome);
    return <FailureNotice testID={testID} action={goHome ? 'home' : 'retry'} onPress={drawAgain} />;
  }
}

interface FailureNoticeProps {
  testID: string;
  action: 'home' | 'retry';
  onPress: () => void;
}

export function FailureNotice({ testID, action, onPress }: FailureNoticeProps) {
  const texts = TEXTS[useLocaleStore((state) => state.locale)];
  return (
    <View testID={testID} className="flex-1 items-center justify-center gap-6 bg-page px-8">
      <Text role="alert" className="text-center font-geist-medium text-[17px] text-ink">
        {texts.sentence}
      </Text>
      <ActionButton label={texts[action]} onPress={onPress} />
    </View>
  );
}
