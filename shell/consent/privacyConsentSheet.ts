export const PRIVACY_CONSENT_SHEET = {
  /** Share of the window's height that the sheet takes at most. */
  sheetHeightRatio: 0.8,
  /** Always free above it. */
  sheetTopGap: 48,
  sheetRadius: 32,
  backdrop: 'rgba(0,0,0,0.38)',
  checkboxSize: 22,
  checkboxRadius: 7,
  confirmMinHeight: 54,
  confirmRadius: 16,
  confirmDisabledOpacity: 0.32,
  ink: '#111114',
  mutedInk: '#86868B',
  checkboxBorder: '#C7C7CC',
} as const;
