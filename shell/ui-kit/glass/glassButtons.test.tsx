import { fireEvent, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';

import { ThemeContextProvider } from '@/shell/start/ThemeContextProvider';

import { LiquidGlassIconButton } from './glassButtons';

function draw(props: { onPress?: () => void; disabled?: boolean }) {
  render(
    <ThemeContextProvider>
      <LiquidGlassIconButton accessibilityLabel="Menu" {...props}>
        <Text>=</Text>
      </LiquidGlassIconButton>
    </ThemeContextProvider>,
  );
  return screen.getByRole('button', { name: 'Menu' });
}

test.each([
  ['a tap', ['pressIn', 'press', 'pressOut']],
  ['a long tap', ['pressIn', 'pressOut', 'press']],
  ['a finger that slides off', ['pressIn', 'pressOut']],
  ['a screen reader', ['press']],
])('%s acts once', (_, events) => {
  const onPress = jest.fn();
  const button = draw({ onPress });
  events.forEach((event) => fireEvent(button, event));
  expect(onPress).toHaveBeenCalledTimes(1);
});

test('only a disabled button says that it is', () => {
  const onPress = jest.fn();
  const disabled = draw({ onPress, disabled: true });
  fireEvent.press(disabled);
  expect(onPress).not.toHaveBeenCalled();
  expect(disabled).toBeDisabled();
  screen.unmount();
  expect(draw({})).toBeEnabled();
});
