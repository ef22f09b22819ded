interface TradingAccountPickerProps {
  busy?: boolean;
  onPick: (kind: 'live' | 'paper') => void;
  /** Connects a live account. */
  onPressLink: () => void;
}

/** Offers the paper and the live account. It is shown to nobody yet. */
export const TradingAccountPicker = (_props: TradingAccountPickerProps) => null;
