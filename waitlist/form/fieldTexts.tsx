import { StyleSheet, Text } from 'react-native';

import { ERROR, INK_MUTE, INK_SOFT, SANS } from '../look';

export function FieldLabel({ label, required = false }: { label: string; required?: boolean }) {
  return (
    <Text style={styles.label}>
      {label}
      {required && <Text style={styles.required}> *</Text>}
    </Text>
  );
}

/** An error takes the place of the hint. */
export function FieldHelper({ hint, error }: { hint?: string; error?: string }) {
  if (!error && !hint) return null;
  return (
    <Text accessibilityLiveRegion="polite" style={[styles.helper, { color: error ? ERROR : INK_MUTE }]}>
      {error || hint}
    </Text>
  );
}

const styles = StyleSheet.create({
  label: { fontFamily: SANS.semibold, fontSize: 10.5, lineHeight: 14, color: INK_SOFT },
  required: { fontFamily: SANS.bold, color: ERROR },
  helper: { fontFamily: SANS.regular, fontSize: 9.8, lineHeight: 14 },
});
