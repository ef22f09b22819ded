import { parseCardIdList } from '@/chat/text/markers';
import { isRecord, parseJson, trimmedText } from '@/service/utils/unknownValues';

import { SHORT_ID } from '../shortId';
import { writtenOut } from '../writtenNumbers';
import { type OrderAccountKind, toOrderAccountKind } from './orderTexts';

/** An order that the assistant proposes. Price and quantity are plain decimals, shown as they are written. */
export interface PlaceOrderCardOrder {
  symbol: string;
  side?: number;
  orderType?: number;
  price?: number | string;
  currency?: string;
  quantity?: number | string;
  session?: number;
  validity?: number;
}

export interface OrderDetailCardRef {
  orderId: string;
  accountType?: OrderAccountKind;
}

const numberOrText = (value: unknown) => (typeof value === 'number' || typeof value === 'string' ? value : undefined);

const CODE = /^-?\d{1,4}$/;
const DECIMAL = /^(?=.{1,24}$)(?:0|[1-9]\d*)(?:\.\d+)?$/;

/**
 * What a ticket shows must be what the service reads: no grouping, no line break, no mark that turns the reading
 * direction, and nothing so long that its end is cut off.
 */
const ORDER_FIELDS = {
  symbol: SHORT_ID,
  side: CODE,
  orderType: CODE,
  price: DECIMAL,
  currency: /^[A-Z]{3}$/i,
  quantity: DECIMAL,
  session: CODE,
  validity: CODE,
};
type OrderField = keyof typeof ORDER_FIELDS;

/** Empty for a number that has lost digits on its way here. */
const digitsOf = (value: number) => (Math.abs(value) <= Number.MAX_SAFE_INTEGER ? writtenOut(value) : '');

/** Nothing for an element that names no symbol, or that holds anything unreadable. */
export function readPlaceOrder(element: unknown): PlaceOrderCardOrder | undefined {
  if (!isRecord(element)) return undefined;
  const texts: Partial<Record<OrderField, string>> = {};
  for (const [name, form] of Object.entries(ORDER_FIELDS)) {
    const value = element[name] ?? '';
    if (value === '') continue;
    const text = typeof value === 'number' ? digitsOf(value) : trimmedText(value);
    if (!form.test(text)) return undefined;
    texts[name as OrderField] = text;
  }
  const { symbol, price, currency, quantity, ...codes } = texts;
  const codeOf = (text?: string) => (text ? Number(text) : undefined);
  return symbol
    ? {
        symbol,
        side: codeOf(codes.side),
        orderType: codeOf(codes.orderType),
        price,
        currency,
        quantity,
        session: codeOf(codes.session),
        validity: codeOf(codes.validity),
      }
    : undefined;
}

/** Read as a number, such an id would lose its last digits. */
const LONG_INTEGER = /([[,:]\s*)(\d{16,})(?=\s*[,\]}])/g;

/** Gives long whole numbers as texts, and nothing for broken JSON. */
export const parseJsonWithLongIds = (text: string) => parseJson(text.replace(LONG_INTEGER, '$1"$2"'));

function readOrderRef(element: unknown): OrderDetailCardRef[] {
  const fields = isRecord(element) ? element : { orderId: element, accountType: undefined };
  const orderId = String(numberOrText(fields.orderId) ?? '').trim();
  if (!orderId) return [];
  const accountType = toOrderAccountKind(fields.accountType);
  return [accountType ? { orderId, accountType } : { orderId }];
}

/** Reads ids between commas, or a JSON list of ids and records. What cannot be read is left out. */
export function parseOrderDetailCardParams(params?: string | null): OrderDetailCardRef[] {
  const text = params?.trim() ?? '';
  const elements = /^[[{]/.test(text) ? parseJsonWithLongIds(text) : parseCardIdList(text);
  return Array.isArray(elements) ? elements.flatMap(readOrderRef) : [];
}
