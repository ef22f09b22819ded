import { act, fireEvent, render, screen } from '@testing-library/react-native';

import { playAppState } from '@/platform/testAppState';

import { AuthOtpCells } from './AuthOtpCells';

const onChange = jest.fn();
const cells = (props: Partial<Parameters<typeof AuthOtpCells>[0]> = {}) => (
  <AuthOtpCells value="" onChange={onChange} accessibilityLabel="Code" {...props} />
);
const field = () => screen.getByLabelText('Code');

beforeEach(() => {
  jest.useFakeTimers();
});

test('keeps the digits of what is typed or pasted, and takes nothing while a code is checked', () => {
  render(cells());
  fireEvent.changeText(field(), '12a3');
  fireEvent.changeText(field(), '1234567');
  expect(onChange.mock.calls).toEqual([['123'], ['123456']]);

  screen.rerender(cells({ value: '123456', loading: true }));
  field().props.onChangeText('9');
  expect(onChange).toHaveBeenCalledTimes(2);
  expect(field().props.editable).toBe(false);
});

test('comes for the focus after each change that gives the field back', () => {
  const changeAppState = playAppState();
  const focus = jest.fn();
  render(cells());
  const instance = screen.UNSAFE_getByProps({ 'aria-label': 'Code' }).instance as { focus: () => void } | null;
  if (!instance) throw new Error('the field has no instance');
  instance.focus = focus;
  const focusesWithin = (ms: number) => {
    focus.mockClear();
    act(() => jest.advanceTimersByTime(ms));
    return focus.mock.calls.length;
  };

  expect([focusesWithin(119), focusesWithin(1)]).toEqual([0, 1]);
  screen.rerender(cells({ error: true }));
  expect([focusesWithin(419), focusesWithin(1)]).toEqual([0, 1]);
  screen.rerender(cells());
  expect(focusesWithin(120)).toBe(1);

  changeAppState('active');
  expect([focusesWithin(79), focusesWithin(1)]).toEqual([0, 1]);
  changeAppState('active');
  screen.rerender(cells({ loading: true }));
  expect(focusesWithin(1000)).toBe(0);
});
