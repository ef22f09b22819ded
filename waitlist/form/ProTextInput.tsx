/*
 * Wraps a text input that, while in use, reports where it stands in the window so that its
 * surroundings can keep it above the keyboard. Focus starts the reports and also brightens the
 * plate and shows the halo. Losing focus, or becoming read-only, stops them and withdraws the
 * remeasure function.
 */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, TextInput, type TextInputProps, View } from 'react-native';

import { atNextFrame } from '@/platform/frames';
import { measureInWindow } from '@/platform/measureInWindow';

import { ERROR_BORDER, INK, SANS, white } from '../look';

/** By then the keyboard has come up. */
const SECOND_MEASURE_MS = 280;

export interface KeyboardAvoidance {
  /** Asks to keep a field above the keyboard. */
  onEnsureInputVisible?: (windowY: number, height: number) => void;
  /** Gets, from the field with the focus, a way to make it report its place again. */
  onRegisterInputRemeasure?: (remeasure: (() => void) | null) => void;
}

type PassedOn = 'value' | 'onChangeText' | 'placeholder' | 'keyboardType' | 'autoComplete' | 'accessibilityLabel';

interface ProTextInputProps extends KeyboardAvoidance, Pick<TextInputProps, PassedOn> {
  hasError?: boolean;
  autoFocus?: boolean;
  editable?: boolean;
}

/** The plate of a text field, and of the region button beside one. */
export const fieldPlate = (hasError: boolean, focused = false) => ({
  height: 43,
  borderRadius: 19,
  borderWidth: 1,
  borderColor: hasError ? ERROR_BORDER : white(focused ? 0.4 : 0.1),
  backgroundColor: white(focused && !hasError ? 0.08 : 0.04),
});

export function ProTextInput({
  hasError = false,
  autoFocus = false,
  editable = true,
  onEnsureInputVisible,
  onRegisterInputRemeasure,
  ...passedOn
}: ProTextInputProps) {
  // The wrapper is what gets measured. It is marked `collapsable={false}` because Android may
  // otherwise drop a view that only does layout, leaving nothing to measure.
  const frame = useRef<View>(null);
  const [focused, setFocused] = useState(false);
  // A field can become read-only while it has the focus, and must then stop asking for room.
  const inUse = focused && editable;

  // Both callbacks are dependencies, so the parent should keep them stable: a new function on each
  // render would withdraw the registration, register again and restart both measurements.
  useEffect(() => {
    if (!inUse) return;
    const measure = () =>
      measureInWindow(frame.current, (_x, y, _width, height) => {
        // A height of 0 means there is no laid-out field to make room for.
        if (height > 0) onEnsureInputVisible?.(y, height);
      });
    onRegisterInputRemeasure?.(measure);
    // Measured twice: at the next frame, and again after the delay, when the keyboard may have
    // moved the layout.
    const cancelFrame = atNextFrame(measure);
    const timer = setTimeout(measure, SECOND_MEASURE_MS);
    // Without this, a late frame or timer could still ask for room for a field that has lost the
    // focus.
    return () => {
      cancelFrame();
      clearTimeout(timer);
      // Null tells the parent that this field no longer answers.
      onRegisterInputRemeasure?.(null);
    };
  }, [inUse, onEnsureInputVisible, onRegisterInputRemeasure]);

  return (
    <View ref={frame} collapsable={false}>
      {inUse && !hasError && <View pointerEvents="none" style={styles.halo} />}
      <TextInput
        {...passedOn}
        editable={editable}
        autoFocus={autoFocus && editable}
        autoCapitalize="none"
        autoCorrect={false}
        placeholderTextColor={white(0.36)}
        cursorColor={INK}
        onFocus={() => setFocused(true)}
        onBlur={() => setFocused(false)}
        className="outline-none"
        style={[styles.input, fieldPlate(hasError, inUse), !editable && styles.dimmed]}
      />
    </View>
  );
}

/**
 * The halo reaches 3 beyond the plate on each side, so its radius is the plate's 19 + 3 = 22;
 * change these together to keep the corners parallel.
 */
const styles = StyleSheet.create({
  input: { paddingHorizontal: 14, paddingVertical: 0, fontFamily: SANS.regular, fontSize: 13, color: INK },
  dimmed: { opacity: 0.55 },
  halo: { position: 'absolute', inset: -3, borderRadius: 22, borderWidth: 3, borderColor: 'rgba(130,170,255,0.14)' },
});
