import {
  type ReactNode,
  type Ref,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useMemo,
  useRef,
  useState,
} from 'react';
import { type LayoutChangeEvent, Pressable, StyleSheet, TextInput, type TextStyle, View } from 'react-native';

import { Surface } from '@/attachments/Surface';
import { keyboard } from '@/platform/keyboard';
import { useLatest } from '@/service/utils/useLatest';

import { CancelEditIcon } from './promptIcons';
import { PromptInputActions } from './PromptInputActions';
import { promptPalette } from './promptPalette';
import {
  normalizeTypewriterPlaceholders,
  PROMPT_INPUT_DEFAULT_MAX_ROWS,
  PROMPT_INPUT_DEFAULT_ROWS,
  PROMPT_INPUT_FONT_SIZE,
  PROMPT_INPUT_LINE_HEIGHT,
  promptControls,
  promptInputHeightForRows,
  promptInputRowLimits,
  type TypewriterItem,
  type TypewriterPlaceholder,
  waveBarsForWidth,
} from './promptRules';
import { TypewriterPlaceholderOverlay } from './TypewriterPlaceholderOverlay';
import { useFieldScrolling } from './useFieldScrolling';
import { ProcessingSpinner } from './voice/ProcessingSpinner';
import { PromptVoiceBar } from './voice/PromptVoiceBar';
import type { VoiceInputState } from './voice/voiceController';
import { voiceLog } from './voice/voiceLog';

export {
  clampPromptInputHeight,
  PROMPT_INPUT_DEFAULT_MAX_ROWS,
  PROMPT_INPUT_DEFAULT_ROWS,
  PROMPT_INPUT_FONT_SIZE,
  PROMPT_INPUT_LINE_HEIGHT,
  PROMPT_INPUT_PLACEHOLDERS,
  PROMPT_INPUT_VERTICAL_PADDING,
  promptInputHeightForRows,
} from './promptRules';
export type { TypewriterPlaceholder };

/** "default_copy" is an example of the typewriter, sent as it stands. */
export type PromptSendSource = 'default_copy' | 'user_typed';

export interface PromptInputHandle {
  focus: () => void;
  blur: () => void;
}

export interface PromptInputProps extends Partial<
  Pick<VoiceInputState, 'voiceElapsedMs' | 'voiceCancelDisabled' | 'voiceWaveAmplitude' | 'voiceWavePhase'>
> {
  ref?: Ref<PromptInputHandle>;
  value: string;
  onChangeText: (text: string) => void;
  /** Called on the frame after the press. */
  onSend: () => void;
  isStreaming?: boolean;
  /** While an answer streams, turns the action button into "stop". */
  onCancel?: () => void;
  /** The field stays editable. */
  disableSendOnly?: boolean;
  blockSend?: boolean;
  isEditingMessage?: boolean;
  onCancelEdit?: () => void;
  /** "hero" types examples into the empty field, "reply" shows a placeholder. */
  variant?: 'hero' | 'reply';
  placeholder?: string;
  typewriterPlaceholders?: readonly TypewriterPlaceholder[];
  rows?: number;
  maxRows?: number;
  voicePhase: VoiceInputState['voicePhase'];
  /** A wave that stands still, for callers without the two moving values. */
  voiceBarHeights?: readonly number[];
  onMicPress: () => void;
  onVoiceCancel?: () => void;
  onVoiceConfirm?: () => void;
  onInputFocus?: () => void;
  /** Reported just before a send. */
  onSendClick?: (source: PromptSendSource, promptKey?: string) => void;
  /** Reported when an example is taken over into the field. */
  onPromptSeed?: (promptKey?: string) => void;
  leadingActions?: ReactNode;
  preMicActions?: ReactNode;
  attachmentPreview?: ReactNode;
  overlay?: ReactNode;
  proModeEnabled?: boolean;
  isDark?: boolean;
  nativeID?: string;
}

const STATIC_BARS: readonly number[] = Array.from({ length: 24 }, () => 5);

// The browser's multiline field neither grows by itself nor reports one row as one.
const BROWSER_FIELD = { fieldSizing: 'content', outlineStyle: 'none', resize: 'none' } as unknown as TextStyle;

/** The text box of every chat surface. The caller owns the text and decides what the buttons do. */
export function PromptInput(props: PromptInputProps) {
  const {
    ref,
    value,
    onChangeText,
    isStreaming = false,
    onCancel,
    disableSendOnly = false,
    blockSend = false,
    isEditingMessage = false,
    onCancelEdit,
    variant = 'hero',
    placeholder,
    typewriterPlaceholders,
    rows = PROMPT_INPUT_DEFAULT_ROWS,
    maxRows = PROMPT_INPUT_DEFAULT_MAX_ROWS,
    voicePhase,
    voiceElapsedMs = 0,
    voiceCancelDisabled = false,
    voiceWaveAmplitude,
    voiceWavePhase,
    voiceBarHeights = STATIC_BARS,
    leadingActions,
    preMicActions,
    attachmentPreview,
    overlay,
    proModeEnabled = false,
    isDark = false,
    nativeID,
  } = props;

  const isHero = variant === 'hero';
  const examples = useMemo(() => normalizeTypewriterPlaceholders(typewriterPlaceholders), [typewriterPlaceholders]);
  const [focused, setFocused] = useState(false);
  const [offered, setOffered] = useState<TypewriterItem>();
  const [barCount, setBarCount] = useState(0);
  const { hasText, voiceActive, typewriterActive, locked, action } = promptControls({
    value,
    voicePhase,
    isStreaming,
    onCancel,
    disableSendOnly,
    blockSend,
    isHero,
    focused,
    offered,
  });

  const field = useRef<TextInput>(null);
  const latest = useLatest({ ...props, isHero, offered, locked, action });

  // A tap is followed by the field's own event; the caller hears of one focus once.
  const focusReported = useRef(false);
  function markFocused() {
    setFocused(true);
    if (focusReported.current) return;
    focusReported.current = true;
    latest.current.onInputFocus?.();
  }
  function markBlurred() {
    focusReported.current = false;
    setFocused(false);
  }
  function focus() {
    field.current?.focus();
    markFocused();
  }
  function blur() {
    field.current?.blur();
    keyboard.dismiss();
    markBlurred();
  }
  useImperativeHandle(ref, () => ({ focus, blur }));

  const onKeyboardHidden = useEffectEvent(() => {
    field.current?.blur();
    markBlurred();
  });
  useEffect(() => keyboard.onHide(() => onKeyboardHidden()), []);

  const wantsElevation = hasText || voiceActive;
  const [elevated, setElevated] = useState(wantsElevation);
  if (!focused && elevated !== wantsElevation) setElevated(wantsElevation);

  const { least, most } = promptInputRowLimits(rows, maxRows);
  const { scrolls, reportHeight } = useFieldScrolling(hasText, most);

  function pressAction() {
    const { current: now } = latest;
    if (now.locked) return;
    const key = now.offered?.promptKey || undefined;
    if (now.action === 'stop') {
      now.onCancel?.();
    } else if (now.action === 'seed') {
      now.onChangeText(now.offered?.prompt ?? '');
      now.onPromptSeed?.(key);
      requestAnimationFrame(() => {
        field.current?.focus();
        setFocused(true);
      });
    } else if (now.action === 'send') {
      const isExample = now.isHero && Boolean(now.offered?.prompt) && now.value.trim() === now.offered?.prompt;
      if (isExample) now.onSendClick?.('default_copy', key);
      else now.onSendClick?.('user_typed');
      blur();
      requestAnimationFrame(() => latest.current.onSend());
    }
  }

  function measureWave({ nativeEvent }: LayoutChangeEvent) {
    const { width } = nativeEvent.layout;
    const count = waveBarsForWidth(width);
    if (count === barCount) return;
    voiceLog('prompt wave layout', { width, count });
    setBarCount(count);
  }

  const palette = promptPalette(isDark);
  const minHeight = promptInputHeightForRows(least);
  const maxHeight = promptInputHeightForRows(most);
  const fieldPlaceholder = isHero ? undefined : placeholder || 'Reply to Velta…';

  return (
    <>
      <Surface
        isDark={isDark}
        borderRadius={28}
        focusHighlight={focused || wantsElevation}
        proModeEnabled={proModeEnabled}
        elevated={elevated}
        contentStyle={[styles.content, isEditingMessage && styles.editing]}
      >
        {isEditingMessage && onCancelEdit && (
          <Pressable
            role="button"
            accessibilityLabel="取消修改"
            hitSlop={8}
            onPress={() => {
              blur();
              latest.current.onCancelEdit?.();
            }}
            className="absolute right-2 top-2 z-10 size-[26px] items-center justify-center rounded-full active:opacity-60"
            style={{ backgroundColor: palette.button }}
          >
            <CancelEditIcon color={palette.icon} />
          </Pressable>
        )}
        {attachmentPreview}
        <View style={scrolls ? { height: maxHeight } : { minHeight }}>
          <TextInput
            ref={field}
            nativeID={nativeID}
            accessibilityLabel={fieldPlaceholder || placeholder || examples[0]?.displayText}
            value={value}
            onChangeText={onChangeText}
            placeholder={fieldPlaceholder}
            placeholderTextColor={palette.placeholder}
            editable={!locked}
            multiline
            scrollEnabled={scrolls}
            onContentSizeChange={({ nativeEvent }) => reportHeight(nativeEvent.contentSize.height)}
            onFocus={markFocused}
            onBlur={markBlurred}
            autoCapitalize="none"
            autoCorrect={false}
            spellCheck={false}
            smartInsertDelete={false}
            autoComplete="off"
            importantForAutofill="no"
            allowFontScaling={false}
            underlineColorAndroid="transparent"
            cursorColor={palette.ink}
            selectionHandleColor={palette.ink}
            // Android lays this colour over the text.
            selectionColor={`${palette.ink}33`}
            className="font-geist"
            style={[
              styles.field,
              BROWSER_FIELD,
              { color: palette.ink, minHeight, maxHeight },
              scrolls && { height: maxHeight },
            ]}
          />
          {typewriterActive && (
            <TypewriterPlaceholderOverlay
              active
              texts={examples}
              color={palette.placeholder}
              onFullTextChange={setOffered}
            />
          )}
          {voicePhase === 'processing' && <ProcessingSpinner text={value} color={palette.icon} />}
          {!focused && !voiceActive && (
            <Pressable
              role="button"
              accessibilityLabel="Focus input"
              focusable={false}
              onPress={focus}
              style={StyleSheet.absoluteFill}
            />
          )}
        </View>
        {voiceActive ? (
          <PromptVoiceBar
            phase={voicePhase}
            elapsedMs={voiceElapsedMs}
            cancelDisabled={voiceCancelDisabled}
            wave={voiceWaveAmplitude && voiceWavePhase && { amplitude: voiceWaveAmplitude, phase: voiceWavePhase }}
            barHeights={voiceBarHeights}
            barCount={barCount}
            isDark={isDark}
            onWaveLayout={measureWave}
            onCancel={() => latest.current.onVoiceCancel?.()}
            onConfirm={() => latest.current.onVoiceConfirm?.()}
          />
        ) : (
          <PromptInputActions
            leadingActions={leadingActions}
            preMicActions={preMicActions}
            action={action}
            isDark={isDark}
            onMicPress={() => latest.current.onMicPress()}
            onActionPress={pressAction}
          />
        )}
      </Surface>
      {overlay}
    </>
  );
}

const styles = StyleSheet.create({
  content: { paddingTop: 16, paddingRight: 12, paddingBottom: 15, paddingLeft: 14 },
  editing: { paddingTop: 10, paddingRight: 40 },
  field: {
    padding: 4,
    fontSize: PROMPT_INPUT_FONT_SIZE,
    lineHeight: PROMPT_INPUT_LINE_HEIGHT,
    textAlignVertical: 'top',
    includeFontPadding: false,
  },
});
