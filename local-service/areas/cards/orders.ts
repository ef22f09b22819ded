/*
 * Creates orders that count as filled at once and serves them by id. Proposed orders and most
 * samples take their form from filled, which lets placeOrder recognise a proposal that equals a
 * waiting sample and give it that sample's id. Other proposals take the next free number. The
 * order route reads the same state, so an order can be looked up as soon as it is placed.
 */
import { isDeepStrictEqual } from 'node:util';

import { data, refusal } from '../../replies';
import type { ServiceParts } from '../../serviceParts';
import { INSTRUMENTS } from '../market';
import { logoUrl } from './cardData';

type OrderAccount = 'live' | 'paper';

/** As an answer names it in its card. */
export interface PlacedOrder {
  orderId: string;
  accountType: OrderAccount;
}

/** As an answer writes it into its card. */
export interface ProposedOrder {
  /**
   * Only the symbol is required; filled puts 0 in place of each number left out.
   */
  symbol: string;
  side?: number;
  orderType?: number;
  price?: number;
  quantity?: number;
  session?: number;
  validity?: number;
}

const limitOrder = { side: 0, orderType: 1, currency: 'USD', session: 0, validity: 1 };

export const APPLE_ORDER = { ...limitOrder, symbol: 'AAPL', price: 190, quantity: 10 };

/**
 * The last order has no price, so it fills at the market's.
 */
export const THREE_ORDERS: ProposedOrder[] = [
  APPLE_ORDER,
  { ...limitOrder, symbol: 'MSFT', price: 412.5, quantity: 1, validity: 0 },
  { symbol: 'TSLA', side: 1, orderType: 0, quantity: 5, session: 1, validity: 1 },
];

/** Filled at once: at the market's price, or at a limit that the market has not reached. */
function filled(order: ProposedOrder, accountType?: OrderAccount) {
  const { symbol, side = 0, orderType = 0, session = 0, validity = 0 } = order;
  // Proposals are parsed from the text of an answer and only cast to their type, so numbers are
  // converted here.
  const [quantity, price] = [Number(order.quantity ?? 0), Number(order.price ?? 0)];
  // Without a known market price the order's own price stands in. A buy fills at the lower of the
  // two and a sale at the higher: a buy limit of 190 with the market at 185 fills at 185.
  const market = Number(INSTRUMENTS.get(symbol)?.tradePrice) || price;
  return {
    accountType,
    symbol,
    instrument: 1,
    side,
    orderType,
    price,
    stop: 0,
    quantity,
    session,
    validity,
    orderStatus: 2,
    filledQuantity: quantity,
    lastQuantity: quantity,
    filledPrice: price ? Math[side === 0 ? 'min' : 'max'](price, market) : market,
  };
}

/**
 * The status follows the spread so that it replaces the 2 that filled sets; orderData does the
 * same with the quantities.
 */
const HALF_SOLD = { ...filled({ symbol: 'TSLA', side: 1, quantity: 10 }, 'live'), orderStatus: 1 };
const REFUSED = { ...filled({ ...limitOrder, symbol: 'MSFT', price: 405.5, quantity: 10 }), orderStatus: 6 };

export const orderData = () => ({
  orders: new Map([
    ['1001', filled(APPLE_ORDER, 'paper')],
    ['1003', { ...HALF_SOLD, filledQuantity: 3, lastQuantity: 3 }],
    ['1004', { ...REFUSED, filledQuantity: 0, lastQuantity: 0, filledPrice: 0 }],
  ]),
  /** Samples that are what comes of a proposed order: its first confirmation leads to them. */
  expected: new Set(['1001']),
  nextId: 1005,
});

/**
 * Has no entry in the map; the order route refuses it before looking there.
 */
const ORDER_OF_EARLIER_ACCOUNT = '1002';

export function placeOrder(
  known: ReturnType<typeof orderData>,
  proposed: ProposedOrder,
  accountType: OrderAccount,
): PlacedOrder {
  // Built just as the samples are, account included, since the comparison covers every field. The
  // Apple order matches 1001 on a paper account, but not on a live one.
  const order = filled(proposed, accountType);
  const sample = [...known.expected].find((id) => isDeepStrictEqual(known.orders.get(id), order));
  // The counter moves only when no sample matches. The first paper confirmation of the Apple order
  // gets 1001; the id then leaves the expected set, so the same order confirmed again gets a new
  // number, from 1005 on.
  const orderId = sample ?? String(known.nextId++);
  known.expected.delete(orderId);
  known.orders.set(orderId, order);
  return { orderId, accountType };
}

/** Placed orders, as their cards ask for them. */
export function orders({ routes, state }: ServiceParts) {
  const known = state.part(orderData);

  routes.signed('GET /bot/portfolio/api/orders/:orderId', (call) => {
    const { orderId = '' } = call.params;
    if (orderId === ORDER_OF_EARLIER_ACCOUNT) return refusal(1600006, '');
    const placed = known().orders.get(orderId);
    if (!placed) return refusal(404, 'no such order');
    // Only the card tells the account.
    const { accountType: _, ...order } = placed;
    // An unknown instrument goes by its symbol, which then also names its logo.
    const companyName = INSTRUMENTS.get(order.symbol)?.name ?? order.symbol;
    return data({ ...order, companyName, logoUrl: logoUrl(call, companyName) });
  });
}
