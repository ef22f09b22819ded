export interface QuintaraAccountCardLabels {
  bindTitle: string;
  bindDescription?: string;
  bindAction: string;
  bindProvider?: string;
  boundLabel: string;
  unbind?: string;
  live: string;
  paper: string;
  switchAccount: string;
}

/** Makes the card one choice among several accounts. */
export interface QuintaraAccountCardOption {
  label: string;
  badge?: string;
  subline?: string;
  selected: boolean;
  pending: boolean;
  onSelect: () => void;
}

export interface QuintaraAccountCardProps {
  status: 'loading' | 'unbound' | 'bound';
  accountType?: 'live' | 'paper';
  displayName?: string;
  qvIdLabel?: string;
  avatarUrl?: string;
  brandLogoUri: string;
  labels: QuintaraAccountCardLabels;
  onPressBind: () => void;
  onPressSwitch: () => void;
  /** Without it the card offers no way to disconnect the account. */
  onPressUnbind?: () => void;
  disabled?: boolean;
  /** A link is being made, and what comes of it is not known yet. */
  isLinking?: boolean;
  /** The account is on its way to the other mode. */
  isSwitching?: boolean;
  option?: QuintaraAccountCardOption;
}
