import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Profiler } from 'react';
import { getAnimatedStyle } from 'react-native-reanimated';

import { ChatCardTrackScope, setChatCardTracker } from '../tracking';
import { NativeQuintaraAccountCard, type QuintaraAccountCardProps } from './NativeQuintaraAccountCard';

const labels = {
  bindTitle: 'Enable trading',
  bindAction: 'Enable',
  boundLabel: 'Quintara account',
  unbind: 'Disconnect',
  live: 'Live account',
  paper: 'Paper account',
  switchAccount: 'Switch',
};

let happened: string[] = [];
const note = (what: string) => () => void happened.push(what);
const choice = { label: 'A choice', selected: false, pending: false, onSelect: note('onSelect') };
const drawn = jest.fn();

const card = (props: Partial<QuintaraAccountCardProps>) => (
  <ChatCardTrackScope value={{ card_type: 'account' }}>
    <Profiler id="card" onRender={drawn}>
      <NativeQuintaraAccountCard
        status="bound"
        brandLogoUri="https://logo.test/q.png"
        qvIdLabel="QV ID: 7"
        labels={labels}
        onPressBind={note('onPressBind')}
        onPressSwitch={note('onPressSwitch')}
        {...props}
      />
    </Profiler>
  </ChatCardTrackScope>
);

const layOut = () =>
  fireEvent(screen.getByTestId('bound-account'), 'layout', { nativeEvent: { layout: { width: 350, height: 160 } } });
const pass = (ms: number) => act(() => jest.advanceTimersByTime(ms));

/** Whether a sheen is crossing the card; it has passed afterwards. */
function shines() {
  pass(225);
  const { opacity } = getAnimatedStyle(screen.getByTestId('switch-sheen'));
  pass(1000);
  return Number(opacity) > 0.5;
}

beforeEach(() => {
  jest.useFakeTimers();
  happened = [];
  setChatCardTracker({ click: ({ action, target }) => happened.push([action, target].join(' ').trim()) });
});
afterEach(() => jest.useRealTimers());

test.each([
  [{ status: 'unbound', option: choice }, 'Enable', ['bind', 'onPressBind']],
  [{}, 'Switch', ['switch_account paper', 'onPressSwitch']],
  [{ accountType: 'paper', disabled: true }, 'Switch', ['switch_account live', 'onPressSwitch']],
  [{ onPressUnbind: note('onPressUnbind') }, 'Disconnect', ['onPressUnbind']],
  [{ onPressUnbind: note('onPressUnbind'), disabled: true }, 'Disconnect', []],
] as const)('with %j a press on "%s" leads to %j', (props, name, expected) => {
  render(card(props));
  fireEvent.press(screen.getByRole('button', { name }));
  expect(happened).toEqual(expected);
});

test('offers nothing while the link is being read', () => {
  render(card({ status: 'loading' }));
  expect(screen.queryAllByText(/./)).toEqual([]);
});

test('as a choice it is a radio without mode line, and a disabled one takes no press', () => {
  render(card({ displayName: '  ', option: choice }));
  expect(screen.getByRole('radio', { checked: false })).toHaveTextContent('A choice—QV ID: 7');
  fireEvent.press(screen.getByRole('radio'));

  screen.rerender(card({ displayName: ' Ann ', disabled: true, option: { ...choice, selected: true, subline: '' } }));
  expect(screen.getByRole('radio', { checked: true, disabled: true })).toHaveTextContent('A choiceAnn');
  fireEvent.press(screen.getByRole('radio'));
  expect(happened).toEqual(['onSelect']);
});

test('the sheen runs when a choice becomes selected or the mode changes, never at first display', () => {
  const runs = (steps: Partial<QuintaraAccountCardProps>[]) => {
    render(card({ status: 'loading' }));
    return steps.map((props) => {
      screen.rerender(card(props));
      layOut();
      return shines();
    });
  };
  expect(runs([true, false, true].map((selected) => ({ option: { ...choice, selected } })))).toEqual([
    false,
    false,
    true,
  ]);
  expect(runs([{ accountType: 'paper' }, { accountType: 'live' }, {}])).toEqual([false, true, false]);
});

test('the paper effect waits for the size, and then runs without drawing the card again', () => {
  const hidden = { includeHiddenElements: true };
  render(card({ accountType: 'paper', displayName: 'Ann' }));
  expect(screen.queryByTestId('paper-screen-effect', hidden)).toBeNull();
  layOut();
  expect(screen.getByTestId('paper-screen-effect', hidden)).toBeTruthy();

  let row = screen.getByText('Ann');
  while (!row.props.jestAnimatedStyle && row.parent) row = row.parent;
  drawn.mockClear();
  layOut();
  pass(1580);
  expect(getAnimatedStyle(row)).toMatchObject({ opacity: 0.85 });
  pass(13_100);
  expect(drawn).not.toHaveBeenCalled();
});
