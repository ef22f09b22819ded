/*
 * Checks which text a card reference ends up showing, that a card can read its context with or
 * without a provider, and how translation keys are mapped to a namespace. The first group goes
 * through `renderNativeCard` as an answer would, so parsing and error notices are covered
 * together.
 */
import { act, render, screen } from '@testing-library/react-native';

import { appTranslator } from '@/i18n/translator';

import { createCardTranslator, NativeCardProvider, useNativeCardContext } from './context';
import { renderNativeCard } from './renderNativeCard';

// The expected notices are English, so the language is set before each test. `act` lets updates
// caused by the change settle.
beforeEach(() => act(() => appTranslator.changeLanguage('en')));

// "[" is broken JSON, yet without a user the portfolio card asks for a sign-in, because that check
// comes before parsing. "null" parses well but is no portfolio. "Wl" is unknown, as types are
// matched with their case.
test.each([
  ['wl', '12,  13', undefined, '股单卡片: 12,   13'],
  ['userPosition', 'NVDA', undefined, '持仓卡片: NVDA'],
  ['placeOrder', '[', undefined, 'Failed to load card'],
  ['aiPortfolio', '[', undefined, 'Sign in to view AI portfolio'],
  ['aiPortfolio', '[', 'u1', 'Failed to load card'],
  ['aiPortfolio', 'null', 'u1', 'Failed to load card'],
  ['aiPortfolio', '{"title":"No holdings"}', 'u1', 'Failed to load card'],
  ['aiPortfolio', '{"portfolioDetails":[null]}', 'u1', 'Failed to load card'],
  ['chart', 'report:1', undefined, 'No data to chart yet'],
  ['Wl', '12', undefined, "This card isn't supported yet"],
  ['discovery', '{}', undefined, "This card isn't supported yet"],
])('shows for a card "%s" with %j and the user %s: %s', (cardType, cardParams, userId, text) => {
  // The fragment turns whatever node comes back into an element that `render` accepts.
  render(<>{renderNativeCard({ blockId: 'b', cardType, cardParams, userId })}</>);
  expect(screen.getByText(text)).toBeTruthy();
});

test('a card finds its surroundings, and works without them', () => {
  const seen: unknown[] = [];
  const Card = () => {
    const { chatId, isChinese } = useNativeCardContext();
    seen.push([chatId, isChinese]);
    return null;
  };
  render(<Card />);
  screen.rerender(
    <NativeCardProvider value={{ chatId: 'c1', isChinese: true }}>
      <Card />
    </NativeCardProvider>,
  );
  // Only the first and the last record are compared, so extra renders in between do not matter.
  expect([seen[0], seen.at(-1)]).toEqual([
    [undefined, false],
    ['c1', true],
  ]);
});

test('keys of cards are looked up in their namespace', () => {
  // The stub returns the key, since only the arguments handed on are of interest.
  const t = jest.fn((key: string) => key);
  createCardTranslator(t)('card.parseError', { ns: 'order', count: 1 });
  createCardTranslator(t)('status.2', { ns: 'order' });
  // The prefix "card." becomes the namespace and overrides the one given, while other options
  // stay. A key without that prefix goes through unchanged.
  expect(t.mock.calls).toEqual([
    ['parseError', { ns: 'card', count: 1 }],
    ['status.2', { ns: 'order' }],
  ]);
});
