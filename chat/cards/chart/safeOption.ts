import { isRecord } from '@/service/utils/unknownValues';

import { type ChartOption, recordOf } from './chartOption';

/** The first two open any address; the two tools write their texts into the page as markup. */
const UNSAFE_KEYS = new Set(['link', 'sublink', 'dataView', 'saveAsImage']);
/** Under these keys stands a whole option again. */
const NESTED_OPTIONS = new Set(['baseOption', 'options', 'option']);
const LINE_BREAK_TAG = /<br\s*\/?>/gi;

function safeValue(value: unknown, key: string): unknown {
  if (Array.isArray(value)) return value.map((entry) => safeValue(entry, key));
  if (!isRecord(value)) return value;
  return NESTED_OPTIONS.has(key) ? safeOption(value) : safeRecord(value, key);
}

function safeRecord(record: ChartOption, ownKey: string): ChartOption {
  // The `link` of an axis pointer joins the axes of several grids.
  const isKept = (key: string) => !UNSAFE_KEYS.has(key) || (ownKey === 'axisPointer' && key === 'link');
  const kept = Object.entries(record).filter(([key]) => isKept(key));
  const safe: ChartOption = Object.fromEntries(kept.map(([key, value]) => [key, safeValue(value, key)]));
  if (ownKey === 'tooltip' && typeof safe.formatter === 'string') {
    safe.formatter = safe.formatter.replace(LINE_BREAK_TAG, '\n');
  }
  // It takes no template: the engine would call a text, at the first touch, where nothing catches the error.
  if (typeof safe.valueFormatter !== 'function') delete safe.valueFormatter;
  return safe;
}

const asRichText = (tooltip: unknown) => ({ ...recordOf(tooltip), renderMode: 'richText' });

/** A copy that opens no address, and whose tooltips are drawn as text: as HTML they would run what the service wrote. */
export function safeOption(option: ChartOption): ChartOption {
  const safe = safeRecord(option, '');
  if (safe.tooltip)
    safe.tooltip = Array.isArray(safe.tooltip) ? safe.tooltip.map(asRichText) : asRichText(safe.tooltip);
  return safe;
}
