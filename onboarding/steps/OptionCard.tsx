import { LinearGradient } from 'expo-linear-gradient';
import { useEffect, useRef } from 'react';
import { Pressable, Text, TextInput, View } from 'react-native';
import Animated, { Easing, useAnimatedStyle } from 'react-native-reanimated';

import { TextBreak } from '@/platform/accessibility';

import { DesignIcon } from '../art/DesignIcon';
import { useGlide } from '../motion';
import type { Choice } from '../onboardingCopy';
import { onboardingStyles as styles, PLACEHOLDER_COLOR } from '../onboardingStyles';

const CHECKING = Easing.bezier(0.25, 0.8, 0.25, 1);
const DIAGONAL = { start: { x: 0, y: 0 }, end: { x: 1, y: 1 } };
const OTHER_MAX_LENGTH = 120;
const REFOCUS_MS = 100;

interface OptionCardProps {
  choice: Choice;
  checked: boolean;
  busy?: boolean;
  multi?: boolean;
  hideIcon?: boolean;
  showOtherField?: boolean;
  otherLabel?: string;
  otherPlaceholder?: string;
  otherValue?: string;
  onPress: () => void;
  onOtherChange?: (text: string) => void;
}

export function OptionCard({
  choice,
  checked,
  busy = false,
  multi = false,
  hideIcon = false,
  showOtherField = false,
  otherLabel,
  otherPlaceholder,
  otherValue,
  onPress,
  onOtherChange,
}: OptionCardProps) {
  const fill = useGlide(checked ? 1 : 0, 220, CHECKING);
  const plainFill = useAnimatedStyle(() => ({ opacity: 1 - fill.get() }));
  const checkedFill = useAnimatedStyle(() => ({ opacity: fill.get() }));

  return (
    <View>
      <Pressable
        role={multi ? 'checkbox' : 'radio'}
        aria-checked={checked}
        aria-label={`${choice.title}. ${choice.description}`}
        disabled={busy}
        onPress={onPress}
        style={({ pressed }) => [
          styles.card,
          multi && styles.cardCompact,
          hideIcon && styles.cardNarrow,
          checked && styles.cardChecked,
          pressed && styles.cardPressed,
        ]}
      >
        <Animated.View style={[styles.cardFill, plainFill]}>
          <LinearGradient
            {...DIAGONAL}
            colors={['rgba(255,255,255,.92)', 'rgba(255,255,255,.48)']}
            style={styles.fill}
          />
        </Animated.View>
        <Animated.View style={[styles.cardFill, checkedFill]}>
          <LinearGradient {...DIAGONAL} colors={['#FFFFFF', '#EEEFF2']} style={styles.fill} />
        </Animated.View>
        {!hideIcon && (
          <View
            style={[
              styles.iconBox,
              checked ? styles.iconBoxChecked : { backgroundColor: choice.wash, borderColor: choice.border },
            ]}
          >
            <DesignIcon name={choice.icon} color={choice.color} />
          </View>
        )}
        <View style={styles.fill}>
          <OptionTitle title={choice.title} />
          <TextBreak />
          {choice.description !== '' && <Text style={styles.optionDescription}>{choice.description}</Text>}
        </View>
        <CheckBox checked={checked} square={multi} />
      </Pressable>
      {showOtherField && otherLabel ? (
        <OtherField
          label={otherLabel}
          placeholder={otherPlaceholder}
          value={otherValue}
          editable={!busy}
          onChange={onOtherChange}
        />
      ) : null}
    </View>
  );
}

/** A bracketed part at the title's end is set smaller and lighter. */
export function OptionTitle({ title }: { title: string }) {
  const start = title.search(/\s*[(（].*[)）]$/);
  return (
    <Text style={styles.optionTitle}>
      {start < 0 ? title : title.slice(0, start)}
      {start >= 0 && <Text style={styles.optionQualifier}>{title.slice(start)}</Text>}
    </Text>
  );
}

function CheckBox({ checked, square }: { checked: boolean; square: boolean }) {
  const mark = useGlide(checked ? 1 : 0, 180, CHECKING);
  const appear = useAnimatedStyle(() => ({ opacity: mark.get() }));
  const grow = useAnimatedStyle(() => ({ transform: [{ scale: 0.6 + 0.4 * mark.get() }] }));
  return (
    <View style={[styles.check, square && styles.checkSquare, checked && styles.checkChecked]}>
      <Animated.View style={[styles.checkFill, square && styles.checkSquare, appear]}>
        <Animated.View style={grow}>
          <DesignIcon name="check" color="#FFFFFF" size={12} strokeWidth={2.4} />
        </Animated.View>
      </Animated.View>
    </View>
  );
}

interface OtherFieldProps {
  label: string;
  placeholder?: string;
  value?: string;
  editable: boolean;
  onChange?: (text: string) => void;
}

function OtherField({ label, placeholder, value, editable, onChange }: OtherFieldProps) {
  const input = useRef<TextInput>(null);
  // The press that shows the field can take the first focus away again.
  useEffect(() => {
    const timer = setTimeout(() => input.current?.focus(), REFOCUS_MS);
    return () => clearTimeout(timer);
  }, []);
  return (
    <View style={styles.field}>
      <Text style={styles.fieldLabel}>{label}</Text>
      <View style={styles.fieldRow}>
        <TextInput
          ref={input}
          autoFocus
          aria-label={label}
          placeholder={placeholder}
          placeholderTextColor={PLACEHOLDER_COLOR}
          value={value}
          maxLength={OTHER_MAX_LENGTH}
          editable={editable}
          onChangeText={onChange}
          className="outline-none"
          style={styles.input}
        />
      </View>
    </View>
  );
}
