import { fireEvent, render, screen } from '@testing-library/react-native';
import { useRef } from 'react';
import { useForm } from 'react-hook-form';
import type { TextInput } from 'react-native';

import { CaptchaType } from '@/service/api/enums';

import { type AccountForm, AuthAccountFields, getAuthHintPhoneFontSize } from './accountFields';

test.each([
  [0, 28],
  [224, 24],
  [230, 24.6],
  [240, 25.6],
  [262, 28],
  [300, 28],
])('a number in %i points is drawn at %f', (width, size) => {
  expect(getAuthHintPhoneFontSize(width)).toBe(size);
});

const dismissError = jest.fn();
function Form({ type }: { type: CaptchaType }) {
  const { control } = useForm<AccountForm>({ defaultValues: { account: '' } });
  const input = useRef<TextInput>(null);
  return (
    <AuthAccountFields
      accountType={type}
      control={control}
      emailRules={{}}
      phoneRules={{}}
      emailPlaceholder="Your email"
      phonePlaceholder="Phone number"
      errorMessage="Wrong"
      phoneDialCode="86"
      accountInputRef={input}
      onOpenCountryPicker={() => {}}
      onDismissAccountFieldError={dismissError}
    />
  );
}

test.each([
  [CaptchaType.email, 'Your email', ' Ann @Example.com\t', 'Ann@Example.com'],
  [CaptchaType.phone, 'Phone number', '+86 (0)138-0000', '8601380000'],
])('a field keeps what belongs into it, and dismisses the error', (type, name, typed, kept) => {
  render(<Form type={type} />);
  const field = screen.getByLabelText(name);
  fireEvent(field, 'focus');
  expect(dismissError).toHaveBeenCalledTimes(1);
  fireEvent.changeText(field, typed);
  expect(field.props.value).toBe(kept);
  expect(dismissError).toHaveBeenCalledTimes(2);
});

test.each([
  ['typed', ['+', '+6', '+65'], '+65'],
  ['typed before the digits', ['65', '+65'], '+65'],
  ['pasted with a part of a number', ['2025550123', '+86 138-0'], '861380'],
])('a "+" stays while somebody types the number: %s', (_, edits, kept) => {
  render(<Form type={CaptchaType.phone} />);
  const field = screen.getByLabelText('Phone number');
  for (const text of edits) fireEvent.changeText(field, text);
  expect(field.props.value).toBe(kept);
});
