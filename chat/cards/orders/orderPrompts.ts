import type { Translate } from '../context';

/** The composer's text for changing one order; what the person has typed stays above it. */
export function buildOrderEditPrompt(currentText: string, index: number, t: Translate): string {
  const line = t('card.order.prompt.edit', { index: index + 1 });
  return currentText.trim() ? `${currentText}\n${line}\n` : `${line}\n`;
}

/** Each ticked symbol stands for the next order of that symbol that is not named yet. */
function tickedPositions(checkedSymbols: readonly string[], orderSymbols: readonly string[]): number[] {
  const positions = new Set<number>();
  for (const checked of checkedSymbols) {
    const position = orderSymbols.findIndex((symbol, index) => symbol === checked && !positions.has(index));
    if (position >= 0) positions.add(position);
  }
  return [...positions].sort((a, b) => a - b);
}

/** The message that confirms the ticked orders, or nothing when there is none to confirm. */
export function buildOrderConfirmPrompt(
  checkedSymbols: readonly string[],
  orderSymbols: readonly string[],
  t: Translate,
): string | undefined {
  const positions = tickedPositions(checkedSymbols, orderSymbols);
  if (positions.length === 0) return undefined;
  if (orderSymbols.length === 1) return t('card.order.prompt.confirm_order');
  if (positions.length === orderSymbols.length) return t('card.order.prompt.confirm_all_orders');
  const result = positions.map((position) => `#${position + 1}`).join(', ');
  return t('card.order.prompt.confirm_order_index', { count: positions.length, result });
}
