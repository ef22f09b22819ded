import { Pressable, type StyleProp, Text, View, type ViewStyle } from 'react-native';

import { PRIVACY_CONSENT_SHEET } from './privacyConsentSheet';

interface PrivacyPolicyConsentCheckboxProps {
  checked: boolean;
  disabled?: boolean;
  onToggle: () => void;
  label: string;
  style?: StyleProp<ViewStyle>;
}

export function PrivacyPolicyConsentCheckbox({
  checked,
  disabled = false,
  onToggle,
  label,
  style,
}: PrivacyPolicyConsentCheckboxProps) {
  const { checkboxSize, checkboxRadius, ink, mutedInk, checkboxBorder } = PRIVACY_CONSENT_SHEET;
  return (
    <Pressable
      role="checkbox"
      aria-checked={checked}
      aria-disabled={disabled}
      aria-label={label}
      disabled={disabled}
      onPress={onToggle}
      className="flex-row items-start gap-3"
      style={style}
    >
      <View
        className="shrink-0 items-center justify-center"
        style={{
          width: checkboxSize,
          height: checkboxSize,
          borderRadius: checkboxRadius,
          borderWidth: 1.5,
          borderColor: checked ? ink : checkboxBorder,
          backgroundColor: checked ? ink : 'transparent',
          opacity: disabled ? 0.4 : 1,
        }}
      >
        {checked && <Text className="font-bold text-white text-[13px] leading-4">✓</Text>}
      </View>
      <Text
        className="shrink font-geist-semibold"
        style={{ fontSize: 13.1, lineHeight: 19, marginTop: 1, color: disabled ? mutedInk : ink }}
      >
        {label}
      </Text>
    </Pressable>
  );
}
