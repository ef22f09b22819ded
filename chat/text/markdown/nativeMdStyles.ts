import type { TextStyle } from 'react-native';

import { clamp } from '@/service/utils/clamp';

import {
  CHAT_MARKDOWN_TYPOGRAPHY as TYPOGRAPHY,
  CHAT_MD_CLASS,
  CHAT_USER_BUBBLE_FONT_SIZE_PX,
  CHAT_USER_BUBBLE_LINE_HEIGHT_PX,
  CHAT_USER_BUBBLE_TYPOGRAPHY,
  THINKING_MARKDOWN_TYPOGRAPHY,
} from '../styles';

/** Answers and user messages, or the quieter notes of the thinking panel. */
export type MarkdownTone = 'default' | 'thinking';

interface NativeTextProps {
  className?: string;
  style?: TextStyle;
}

export const LINK_PRESSED_COLOR: Record<MarkdownTone, string> = { default: '#8B70FF', thinking: '#636366' };

export const THINKING_H_CLASS = 'mb-0.5 text-thinking-title';

const weight = (value: number) => String(value) as TextStyle['fontWeight'];

const THINKING_SIZE = { fontSize: 15, lineHeight: 23 };
const TABLE_SIZE = { fontSize: TYPOGRAPHY.tableFontPx, lineHeight: TYPOGRAPHY.tableLineHeightPx };

export function nativeParagraphClass(isUser: boolean, inList: boolean, tone: MarkdownTone = 'default'): string {
  if (tone === 'thinking') return inList ? 'mb-0 text-thinking-ink' : 'mb-0.5 text-thinking-ink';
  if (isUser) return 'mb-0 text-user-bubble-ink';
  return inList ? 'mb-1 text-chat-ink' : 'mb-4 text-chat-ink';
}

export function nativeBodyStyle(isUser: boolean, tone: MarkdownTone = 'default'): TextStyle {
  if (tone === 'thinking') return { ...THINKING_SIZE, fontWeight: weight(THINKING_MARKDOWN_TYPOGRAPHY.fontWeight) };
  if (isUser) {
    return {
      fontSize: CHAT_USER_BUBBLE_FONT_SIZE_PX,
      lineHeight: CHAT_USER_BUBBLE_LINE_HEIGHT_PX,
      fontWeight: weight(CHAT_USER_BUBBLE_TYPOGRAPHY.fontWeight),
    };
  }
  return {
    fontSize: TYPOGRAPHY.fontSizePx,
    lineHeight: TYPOGRAPHY.lineHeightPx,
    fontWeight: weight(TYPOGRAPHY.fontWeight),
  };
}

export function nativeBodyFontSize(isUser: boolean, tone: MarkdownTone = 'default'): number {
  return nativeBodyStyle(isUser, tone).fontSize!;
}

const HEADINGS = [
  { fontSize: TYPOGRAPHY.h1Px, lineHeight: TYPOGRAPHY.h1LineHeightPx, marginTop: 28, marginBottom: 8 },
  { fontSize: TYPOGRAPHY.h2Px, lineHeight: TYPOGRAPHY.h2LineHeightPx, marginTop: 24, marginBottom: 8 },
  { fontSize: TYPOGRAPHY.h3Px, lineHeight: TYPOGRAPHY.lineHeightPx, marginTop: 20, marginBottom: 6 },
  { fontSize: TYPOGRAPHY.h4Px, lineHeight: TYPOGRAPHY.lineHeightPx, marginTop: 16, marginBottom: 4 },
] as const;

export function nativeHeadingStyle(depth: number, tone: MarkdownTone = 'default'): TextStyle {
  if (tone === 'thinking') return { ...THINKING_SIZE, fontWeight: '400', marginTop: 0, marginBottom: 2 };
  return { ...HEADINGS[clamp(depth, 1, HEADINGS.length) - 1]!, fontWeight: '600' };
}

export function nativeEmphasisProps(isUser: boolean, tone: MarkdownTone = 'default'): NativeTextProps {
  if (tone === 'thinking') {
    return { className: 'text-thinking-ink', style: { ...nativeBodyStyle(false, tone), fontStyle: 'italic' } };
  }
  if (isUser) return { style: { ...nativeBodyStyle(true), fontStyle: 'italic' } };
  return { className: 'text-chat-ink', style: { fontWeight: '400', fontStyle: 'italic' } };
}

export function nativeStrongProps(
  inEmphasis: boolean,
  isUser: boolean,
  tone: MarkdownTone = 'default',
): NativeTextProps {
  const style: TextStyle = { fontWeight: '600', fontStyle: inEmphasis ? 'italic' : 'normal' };
  if (tone === 'thinking') return { className: 'text-thinking-title', style: { ...THINKING_SIZE, ...style } };
  if (isUser) return { style: { ...nativeBodyStyle(true), ...style } };
  return { className: 'text-chat-ink', style };
}

export function nativeLinkProps(tone: MarkdownTone = 'default'): NativeTextProps {
  return tone === 'thinking'
    ? { className: 'text-thinking-ink underline underline-offset-2', style: nativeBodyStyle(false, tone) }
    : { className: CHAT_MD_CLASS.link };
}

export function nativeTableEmphasisProps(): NativeTextProps {
  return { style: { ...TABLE_SIZE, fontWeight: '400', fontStyle: 'italic' } };
}

export function nativeTableStrongProps(inEmphasis: boolean): NativeTextProps {
  return { style: { ...TABLE_SIZE, fontWeight: '600', fontStyle: inEmphasis ? 'italic' : 'normal' } };
}
