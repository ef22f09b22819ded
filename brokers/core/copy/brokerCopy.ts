import { isRecord } from '@/service/utils/unknownValues';

import { en } from './en';
import { zhHans } from './zhHans';
import { zhHant } from './zhHant';

type CopyParams = Record<string, string | number>;

export interface BrokerCopy {
  /** The text of a dotted key; the key itself where there is none. */
  (key: string, params?: CopyParams): string;
  /** Whatever the table holds there: a text with its placeholders, a list or a group. */
  raw(key: string): unknown;
  locale: string;
}

const SCRIPT_OF_LOCALE = new Map([
  ['zh', 'zh-Hans'],
  ['zh-CN', 'zh-Hans'],
  ['zh-TW', 'zh-Hant'],
  ['zh-HK', 'zh-Hant'],
]);

// A table is evaluated when it is first named, so only the one in use is.
function tableOf(locale: string) {
  if (locale === 'zh-Hans') return zhHans;
  return locale === 'zh-Hant' ? zhHant : en;
}

const lookUp = (table: unknown, key: string) =>
  key
    .split('.')
    .reduce((group, name) => (isRecord(group) && Object.hasOwn(group, name) ? group[name] : undefined), table);

const fill = (text: string, params: CopyParams) =>
  text.replace(/\{(\w+)\}/g, (written, name: string) => (Object.hasOwn(params, name) ? String(params[name]) : written));

function createCopy(locale: string): BrokerCopy {
  const raw = (key: string) => lookUp(tableOf(locale), key) ?? lookUp(en, key);
  const translate = (key: string, params?: CopyParams) => {
    const text = raw(key);
    if (typeof text !== 'string') return key;
    return params ? fill(text, params) : text;
  };
  return Object.assign(translate, { raw, locale });
}

const copies = new Map<string, BrokerCopy>();

/** The same translator for the same locale. */
export function getBrokerCopy(wanted: string): BrokerCopy {
  const locale = SCRIPT_OF_LOCALE.get(wanted) ?? wanted;
  const copy = copies.get(locale) ?? createCopy(locale);
  copies.set(locale, copy);
  return copy;
}

export function brokerNamesCopy(t: BrokerCopy, prefix: string, brokers: readonly { name: string }[]) {
  if (brokers.length === 0) return t(`${prefix}.bodyNoNames`);
  return t(`${prefix}.body`, { names: brokers.map(({ name }) => name).join(t('nameSep')) });
}
