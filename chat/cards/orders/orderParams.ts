import { parseCardIdList } from '@/chat/text/markers';
import { isRecord, parseJson, trimmedText } from '@/service/utils/unknownValues';

import { type OrderAccountKind, toOrderAccountKind } from './orderTexts';

/** An order that the assistant proposes. Price and quantity are shown as they are written. */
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
const readCode = (value: unknown) => (/^\d+$/.test(String(numberOrText(value))) ? Number(value) : undefined);

/** Nothing for an element that names no symbol. */
export function readPlaceOrder(element: unknown): PlaceOrderCardOrder | undefined {
  if (!isRecord(element)) return undefined;
  const symbol = trimmedText(element.symbol);
  if (!symbol) return undefined;
  return {
    symbol,
    side: readCode(element.side),
    orderType: readCode(element.orderType),
    price: numberOrText(element.price),
    currency: typeof element.currency === 'string' ? element.currency : undefined,
    quantity: numberOrText(element.quantity),
    session: readCode(element.session),
    validity: readCode(element.validity),
  };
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
