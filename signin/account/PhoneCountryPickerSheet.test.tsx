import '@/i18n/translator';

import { fireEvent, render, screen } from '@testing-library/react-native';
import type { ComponentProps } from 'react';

import { OnPhone } from '@/shell/testPhone';
import { BottomSheet } from '@/shell/ui-kit';

import { PhoneCountryPickerSheet } from './PhoneCountryPickerSheet';

const COUNTRIES = [
  { acronym: 'CA', name: 'Canada', englishName: 'Canada', phoneCode: '1' },
  { acronym: 'FR', name: 'France', englishName: 'France', phoneCode: '33' },
];
const onSelect = jest.fn();
const sheet = (props: Partial<ComponentProps<typeof PhoneCountryPickerSheet>> = {}) => (
  <OnPhone>
    <PhoneCountryPickerSheet
      countries={COUNTRIES}
      loading={false}
      selectedPhoneCode="1"
      isDark={false}
      onSelect={onSelect}
      {...props}
    />
  </OnPhone>
);
const search = (text: string) => fireEvent.changeText(screen.getByLabelText('Search'), text);
const shown = () => ['Canada', 'France'].filter((name) => screen.queryByText(name));

beforeEach(() => {
  jest.useFakeTimers();
});

test('every closing empties the search', () => {
  render(sheet());
  search('fra');
  expect(shown()).toEqual(['France']);
  fireEvent.press(screen.getByText('France'));
  expect(onSelect).toHaveBeenCalledWith(COUNTRIES[1]);
  expect([screen.getByLabelText('Search').props.value, shown()]).toEqual(['', ['Canada', 'France']]);

  search('can');
  fireEvent(screen.UNSAFE_getByType(BottomSheet), 'dismiss');
  expect([screen.getByLabelText('Search').props.value, shown()]).toEqual(['', ['Canada', 'France']]);
});

test('what an empty list says', () => {
  const texts = () =>
    ['No matching country', 'Failed to load country codes'].filter((text) => screen.queryByText(text));
  render(sheet({ countries: [], loading: true }));
  expect(texts()).toEqual([]);
  screen.rerender(sheet({ countries: [], loadError: true }));
  expect(texts()).toEqual(['Failed to load country codes']);
  screen.rerender(sheet({ loadError: true }));
  search('zzz');
  expect(texts()).toEqual(['No matching country', 'Failed to load country codes']);
  screen.rerender(sheet({ loading: true }));
  expect(texts()).toEqual([]);
});
