import type { OrderDetailRecord } from '../cardApi';
import { priceDecimals, writtenOut } from '../writtenNumbers';

/** From a code of the service to the key of its text. */
type CodeTable = Partial<Record<number, string>>;

const codeTable = (prefix: string, codes: number[]): CodeTable =>
  Object.fromEntries(codes.map((code) => [code, `${prefix}.${code}`]));

export const MARKET = 0;
const LIMIT = 1;
const STOP = 2;
const STOP_LIMIT = 3;
const LIMIT_IF_TOUCHED = 6;

export const BUY_SIDE = 0;
export const FILLED_STATUS = 2;
const SUBMIT_FAILED_STATUS = 6;
/** Filled, partly filled and then cancelled, cancelled, submit failed, error, expired. */
const FINAL_STATUSES = new Set([FILLED_STATUS, 4, 5, SUBMIT_FAILED_STATUS, 7, 8]);
export const isFinalStatus = (status: unknown) => FINAL_STATUSES.has(Number(status));

export const ORDER_TYPES = codeTable('card.order.orderTypes', [0, 1, 2, 3, 4, 5, 6, 10]);
export const SIDES = codeTable('card.order.sides', [0, 1]);
export const SESSIONS = codeTable('card.order.sessions', [0, 1, 2]);
/** The resources spell the key like this. */
export const VALIDITIES = codeTable('card.order.validtties', [0, 1]);
/** Keys of the namespace `order`. */
export const ORDER_STATUSES = codeTable('status', [0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 15]);

/** Empty for a code that the table lacks. */
export function codeText(table: CodeTable, code: number | undefined, t: (key: string) => string): string {
  const key = table[Number(code ?? NaN)];
  return key ? t(key) : '';
}

export const PLACE_ORDER_ROW_LABELS = {
  orderType: 'card.order.rows.orderType',
  quantity: 'card.order.rows.quantity',
  session: 'card.order.rows.session',
  validity: 'card.order.rows.validity',
} as const;

export const ORDER_DETAIL_ROW_LABELS = {
  target: 'card.order.rows.target',
  progress: 'card.order.rows.progress',
  session: 'card.order.rows.session',
  validity: 'card.order.rows.validity',
  status: 'card.order.rows.status',
} as const;

const PRICE_LABEL = 'card.order.rows.price';
const LIMIT_PRICE_LABEL = 'card.order.rows.limitPrice';

/** The price label of a ticket. */
export const orderPriceLabelKey = (orderType?: number) => (orderType === LIMIT ? LIMIT_PRICE_LABEL : PRICE_LABEL);

export const orderSharesUnitKey = (quantity?: number | string) =>
  Number(quantity) === 1 ? 'card.order.share' : 'card.order.shares';

export type OrderPriceRow =
  { labelKey: string; value: string; valueKey?: undefined } | { labelKey: string; value?: undefined; valueKey: string };

const isPositive = (value: number | undefined): value is number => Number.isFinite(value) && Number(value) > 0;
const priceRow = (labelKey: string, price: number) => ({
  labelKey,
  value: writtenOut(Number(price.toFixed(priceDecimals(price, 4)))),
});

/** The one price that says most about a placed order. A limit order shows its limit even when it is filled. */
export function orderDetailPriceRow(order: OrderDetailRecord): OrderPriceRow {
  const { orderType, price, stop, filledQuantity, filledPrice } = order;
  if (orderType === LIMIT || orderType === STOP_LIMIT) return priceRow(LIMIT_PRICE_LABEL, Number(price) || 0);
  if (isPositive(filledQuantity) && isPositive(filledPrice))
    return priceRow('card.order.rows.avgFillPrice', filledPrice);
  if (isPositive(price)) return priceRow(PRICE_LABEL, price);
  if ((orderType === STOP || orderType === LIMIT_IF_TOUCHED) && isPositive(stop)) {
    return priceRow('card.order.rows.triggerPrice', stop);
  }
  return { labelKey: PRICE_LABEL, valueKey: `card.order.orderTypes.${MARKET}` };
}

export type OrderStatusPillVariant = 'filled' | 'failed' | 'default';

export function getOrderStatusPillVariant(status?: number): OrderStatusPillVariant {
  if (status === FILLED_STATUS) return 'filled';
  return status === SUBMIT_FAILED_STATUS ? 'failed' : 'default';
}

/** Real money, or a simulated account. */
export type OrderAccountKind = 'live' | 'paper';

export const toOrderAccountKind = (value: unknown): OrderAccountKind | undefined =>
  value === 'live' || value === 'paper' ? value : undefined;

export const ORDER_ACCOUNT_LABEL_KEY = { live: 'card.order.account.live', paper: 'card.order.account.paper' } as const;

/** The same in every language. */
export const ORDER_ACCOUNT_TAG = { live: 'LIVE', paper: 'SIMULATION' } as const;

export const ORDER_ACCOUNT_BADGE_COLORS = {
  paper: {
    light: {
      text: '#5279AD',
      tag: 'rgba(82,121,173,0.68)',
      from: 'rgba(235,241,252,0.96)',
      to: 'rgba(247,250,255,0.74)',
      divider: 'rgba(0,0,0,0.045)',
    },
    dark: {
      text: '#A0B6D7',
      tag: 'rgba(160,182,215,0.68)',
      from: '#263347',
      to: 'rgba(38,51,71,0.72)',
      divider: 'rgba(255,255,255,0.06)',
    },
  },
  live: {
    light: {
      text: '#7B58A3',
      tag: 'rgba(123,88,163,0.68)',
      from: 'rgba(242,236,250,0.98)',
      to: 'rgba(253,250,255,0.76)',
      divider: 'rgba(0,0,0,0.045)',
    },
    dark: {
      text: '#C6A5E5',
      tag: 'rgba(198,165,229,0.68)',
      from: '#32263F',
      to: 'rgba(50,38,63,0.72)',
      divider: 'rgba(255,255,255,0.06)',
    },
  },
} as const;
