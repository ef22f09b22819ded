import { clamp } from '@/service/utils/clamp';

import type { VoiceAsrEvent } from './voiceSocket';

export type VoicePhase = 'idle' | 'connecting' | 'recording' | 'processing';

export const VOICE_RECORD_MAX_MS = 60_000;
export const VOICE_RECORD_WARN_AT_MS = 50_000;

export function formatVoiceRecordElapsed(elapsedMs: number, maxMs = VOICE_RECORD_MAX_MS): string {
  const seconds = Math.floor(clamp(elapsedMs, 0, maxMs) / 1000);
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
}

export const isVoiceRecordWarning = (elapsedMs: number, warnAtMs = VOICE_RECORD_WARN_AT_MS) => elapsedMs >= warnAtMs;
export const isVoiceRecordAtLimit = (elapsedMs: number, maxMs = VOICE_RECORD_MAX_MS) => elapsedMs >= maxMs;

/** While voice runs, the text can't be edited or sent. */
export const isVoiceInputLocked = (phase: VoicePhase) =>
  phase === 'connecting' || phase === 'recording' || phase === 'processing';
export const isVoiceActionBarVisible = (phase: VoicePhase) => phase !== 'idle';

export const resolveVoiceFinalText = ({ final_text, raw_text }: Pick<VoiceAsrEvent, 'final_text' | 'raw_text'>) =>
  (final_text || raw_text || '').trim();

/** The voice text stands at the anchor; nothing separates it from its neighbours. */
export function buildVoiceInputWithPartial(textBefore: string, anchor: number, voiceText: string, suffix: string) {
  return textBefore.slice(0, Math.max(0, anchor)) + voiceText + suffix;
}
export const buildVoiceInputWithFinal = buildVoiceInputWithPartial;

export const buildVoiceInputOnCancel = (textBefore: string, anchor: number, suffix: string) =>
  buildVoiceInputWithPartial(textBefore, anchor, '', suffix);

/** The words of a dictation, and what stands around them. */
export interface SpokenText {
  before: string;
  words: string;
  after: string;
}

/**
 * Finds the last words in the field as it is now, so that new ones can take their place: an order's pencil writes lines
 * around them. Where they are gone, with an edit that was cancelled, the new ones go to the end.
 */
export function locateSpokenText(value: string, { before, words, after }: SpokenText): Omit<SpokenText, 'words'> {
  const written = before + words + after;
  const at = words ? `\n${value}\n`.indexOf(`\n${written}\n`) : -1;
  if (at < 0) return { before: value, after: '' };
  return { before: value.slice(0, at) + before, after: after + value.slice(at + written.length) };
}
