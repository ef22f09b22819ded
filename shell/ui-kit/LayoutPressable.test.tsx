import { render, screen } from '@testing-library/react-native';
import { StyleSheet } from 'react-native';

import { LayoutPressable, type LayoutPressableProps } from './LayoutPressable';

test.each<[LayoutPressableProps, object]>([
  [{ contentStyle: { padding: 4 } }, {}],
  [{ contentStyle: [{ padding: 4 }, { alignSelf: 'stretch' }] }, { flex: 1, minWidth: 0 }],
  [
    { grow: true, style: () => ({ minWidth: 8 }) },
    { flex: 1, minWidth: 8 },
  ],
])('with %j the pressable has the style %j', (props, style) => {
  render(<LayoutPressable role="button" {...props} />);
  expect(StyleSheet.flatten(screen.getByRole('button').props.style)).toEqual(style);
});
