import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Pressable, StyleSheet, Text } from 'react-native';

import { useLocaleStore } from '@/i18n/localeStore';
import { LineIcon } from '@/shell/ui-kit/icons';
import type { PhoneCountryPickerRef } from '@/signin/account/PhoneCountryPickerSheet';
import { loadedPhoneForms, loadPhoneForms } from '@/signin/loadPhoneForms';

import { getVeltaProCopy } from '../copy';
import { normalizeDialCode } from '../fields';
import { INK, INK_MUTE, SANS } from '../look';
import { fieldPlate } from './ProTextInput';
import { regionLabel, useCountryList } from './regions';

interface RegionButtonProps {
  /** The form is open. */
  active: boolean;
  dialCode: string;
  hasError: boolean;
  onChange: (dialCode: string) => void;
}

/** Shows the dial code and opens the list of countries. The list and the picker's code are fetched when the form opens. */
export function RegionButton({ active, dialCode, hasError, onChange }: RegionButtonProps) {
  const locale = useLocaleStore((state) => state.locale);
  const { countries, loading, failed, load } = useCountryList(locale);
  const [phoneForms, setPhoneForms] = useState(loadedPhoneForms);
  const picker = useRef<PhoneCountryPickerRef>(null);
  const pressedEarly = useRef(false);

  function prepare() {
    void load();
    loadPhoneForms().then(setPhoneForms, (error: unknown) => console.warn('[waitlist] no country picker', error));
  }

  const onOpen = useEffectEvent(prepare);
  useEffect(() => {
    if (active) onOpen();
    else pressedEarly.current = false;
  }, [active]);

  useEffect(() => {
    if (phoneForms && pressedEarly.current) picker.current?.present();
  }, [phoneForms]);

  function openPicker() {
    prepare();
    pressedEarly.current = !picker.current;
    picker.current?.present();
  }

  const Picker = phoneForms?.PhoneCountryPickerSheet;
  return (
    <>
      <Pressable
        role="button"
        accessibilityLabel={getVeltaProCopy(locale).phoneRegionTitle}
        onPress={openPicker}
        style={({ pressed }) => [styles.button, fieldPlate(hasError, pressed)]}
      >
        <Text numberOfLines={1} style={styles.label}>
          {regionLabel(countries, dialCode)}
        </Text>
        <LineIcon d="M5 9l7 7 7-7" size={10} color={INK_MUTE} strokeWidth={3} />
      </Pressable>
      {Picker && (
        <Picker
          ref={picker}
          isDark={false}
          countries={countries}
          loading={loading}
          loadError={failed}
          selectedPhoneCode={normalizeDialCode(dialCode)}
          onSelect={({ phoneCode }) => onChange(normalizeDialCode(phoneCode))}
        />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  button: {
    minWidth: 92,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
    paddingHorizontal: 8,
  },
  label: { flexShrink: 1, fontFamily: SANS.semibold, fontSize: 12, color: INK },
});
