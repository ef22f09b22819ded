/** Cuts to the given decimals: a yield is never shown higher than it is. */
export function earnNumFloor(value: number, digits: 1 | 2 = 2): string {
  const [whole, fraction = ''] = String(Number.isNaN(Number(value)) ? 0 : value).split('.');
  return `${whole}.${fraction.slice(0, digits).padEnd(digits, '0')}`;
}

/** Groups the first run of digits only, so that a fraction stays as it is. */
export const formatThousandSeparator = (value?: string | number | null) =>
  String(value || 0).replace(/\d+/, (digits) => digits.replace(/\d(?=(\d{3})+$)/g, '$&,'));

export const numberFormat = (value: number, digits?: number) =>
  new Intl.NumberFormat('en-US', {
    minimumFractionDigits: digits,
    maximumFractionDigits: digits,
    useGrouping: false,
  }).format(value);

export function numberPrefix(value: number, emptyForZero = false) {
  if (value < 0) return '-';
  return value > 0 || !emptyForZero ? '+' : '';
}
