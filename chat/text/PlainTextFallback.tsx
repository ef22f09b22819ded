import { Component, type ReactNode } from 'react';
import { Text } from 'react-native';

import { type MarkdownTone, nativeBodyStyle, nativeParagraphClass } from './markdown/nativeMdStyles';

interface Props {
  text: string;
  isUser?: boolean;
  isStreaming?: boolean;
  tone?: MarkdownTone;
  children: ReactNode;
}

interface State {
  hasFailed: boolean;
  /** The last text that was not growing. */
  finishedText?: string;
}

/** Shows a message as it was written when drawing it throws, so that its chat still opens. */
export class PlainTextFallback extends Component<Props, State> {
  state: State = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  /** Each finished text gets a try of its own; a growing one would fail again at every piece. */
  static getDerivedStateFromProps({ text, isStreaming }: Props, { finishedText }: State) {
    return isStreaming || text === finishedText ? null : { hasFailed: false, finishedText: text };
  }

  render() {
    const { text, isUser = false, tone, children } = this.props;
    if (!this.state.hasFailed) return children;
    return (
      <Text
        allowFontScaling={false}
        className={nativeParagraphClass(isUser, false, tone)}
        style={nativeBodyStyle(isUser, tone)}
      >
        {text}
      </Text>
    );
  }
}
