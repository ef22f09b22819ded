/*
 * Draws a rounded button that shows its text or, while loading, a spinner in its place. Disabled
 * and loading both block presses but look different: a loading button keeps the action colour, and
 * its text remains as the accessibility label.
 */
import clsx from 'clsx';
import { ActivityIndicator, Text } from 'react-native';

import { LayoutPressable } from '@/shell/ui-kit/LayoutPressable';

interface ButtonProps {
  text: string;
  onPress: () => void;
  className?: string;
  textClassName?: string;
  disabled?: boolean;
  loading?: boolean;
}

/** The pill of the debug panel. */
export function Button({ text, onPress, className, textClassName, disabled = false, loading = false }: ButtonProps) {
  // Loading blocks presses by itself, so a caller need not set disabled as well.
  const inert = disabled || loading;
  // With both flags set the pill keeps its action colour and just the spinner turns grey.
  const greyed = disabled && !loading;
  return (
    <LayoutPressable
      role="button"
      accessibilityLabel={text}
      aria-busy={loading}
      disabled={inert}
      onPress={() => onPress()}
      style={({ pressed }) => pressed && !inert && { opacity: 0.9 }}
      className={clsx(
        'h-12 items-center justify-center rounded-full px-5',
        greyed ? 'bg-line' : 'bg-action',
        className,
      )}
    >
      {loading ? (
        <ActivityIndicator color={disabled ? '#D4D4D8' : '#FFFFFF'} />
      ) : (
        <Text
          className={clsx('font-geist-semibold text-[15px]', greyed ? 'text-ink-faint' : 'text-white', textClassName)}
        >
          {text}
        </Text>
      )}
    </LayoutPressable>
  );
}
