/*
 * Shows a checkbox beside a consent sentence that ends in a link to the privacy policy. The row
 * keeps no state of its own: a tap on the box or the sentence reports the opposite of `checked`,
 * and the tick changes only once the parent passes the new value back.
 */
import { type GestureResponderEvent, Pressable, StyleSheet, Text, View } from 'react-native';

import { useLocaleStore } from '@/i18n/localeStore';
import { openPrivacyPolicy } from '@/shell/webview/openBrowser';

import { getVeltaProCopy } from '../copy';
import { ERROR_BORDER, INK, INK_DARK, INK_MUTE, SANS, white } from '../look';

/**
 * Used by the styles as well as the exported indent, so both move together: 16 + 10 puts the text
 * at 26.
 */
const BOX = 16;
const GAP = 10;
/** Where the text beside the box begins. */
export const CONSENT_TEXT_INDENT = BOX + GAP;

interface ConsentRowProps {
  checked: boolean;
  /**
   * Colours the border only while the box is unchecked; a checked box looks the same with or
   * without it.
   */
  hasError: boolean;
  onChange: (checked: boolean) => void;
}

export function ConsentRow({ checked, hasError, onChange }: ConsentRowProps) {
  const locale = useLocaleStore((state) => state.locale);
  const copy = getVeltaProCopy(locale);
  const toggle = () => onChange(!checked);

  // The link lies inside the sentence, whose own press toggles the consent.
  function readPolicy(event?: GestureResponderEvent) {
    // Reading the policy is no consent.
    event?.stopPropagation();
    // Passes on the app's own locale, not the one of five that the texts were resolved to.
    openPrivacyPolicy(locale);
  }

  return (
    <View style={styles.row}>
      <Pressable
        role="checkbox"
        aria-label={copy.consentPrefix + copy.consentPrivacy}
        aria-checked={checked}
        hitSlop={6}
        onPress={toggle}
        style={[styles.box, checked ? styles.checked : { borderColor: hasError ? ERROR_BORDER : white(0.32) }]}
      >
        {checked && (
          <Text allowFontScaling={false} style={styles.tick}>
            ✓
          </Text>
        )}
      </Pressable>
      <Text onPress={toggle} style={styles.text}>
        {copy.consentPrefix}
        <Text role="link" onPress={readPolicy} style={styles.link}>
          {copy.consentPrivacy}
        </Text>
      </Text>
    </View>
  );
}

/**
 * The border is 1 wide in both states, so ticking the box does not shift the text.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: GAP },
  box: { width: BOX, height: BOX, alignItems: 'center', justifyContent: 'center', borderRadius: 5, borderWidth: 1 },
  checked: { borderColor: INK, backgroundColor: INK },
  tick: { fontFamily: SANS.bold, fontSize: 11, lineHeight: 13, color: INK_DARK },
  text: { flex: 1, fontFamily: SANS.regular, fontSize: 10.6, lineHeight: 16, color: INK_MUTE },
  link: { color: INK, textDecorationLine: 'underline' },
});
