/*
 * Holds the look that settings views share: a white rounded card with a faint border, the variants
 * spread from it, shadows, paddings and two plain values. A change to SETTINGS_CARD reaches its
 * three variants except where they override a key, and the satisfies clauses check the style
 * objects yet keep their literal types.
 */
import type { ViewStyle } from 'react-native';

export const SETTINGS_CARD = {
  borderRadius: 20,
  borderWidth: 1,
  borderColor: 'rgba(0,0,0,0.06)',
  backgroundColor: '#FFFFFF',
} satisfies ViewStyle;

/**
 * Clipping keeps square rows from painting over the rounded corners.
 */
export const SETTINGS_LIST = { ...SETTINGS_CARD, overflow: 'hidden' } satisfies ViewStyle;

/**
 * The later borderRadius wins over the spread one, so 18 replaces 20.
 */
export const SETTINGS_FIELD_CARD = { ...SETTINGS_CARD, borderRadius: 18 } satisfies ViewStyle;

export const SETTINGS_ITEM_BORDER = {
  borderBottomWidth: 1,
  borderBottomColor: 'rgba(0,0,0,0.055)',
} satisfies ViewStyle;

export const SETTINGS_BACK_BUTTON = {
  ...SETTINGS_CARD,
  width: 40,
  height: 40,
  alignItems: 'center',
  justifyContent: 'center',
} satisfies ViewStyle;

export const settingsGlassShadow = {
  backgroundColor: '#FFFFFF',
  boxShadow: '0px 12px 28px rgba(0,0,0,0.12)',
} satisfies ViewStyle;

export const settingsBackButtonShadow = { boxShadow: '0px 1px 0px rgba(255,255,255,0.85)' } satisfies ViewStyle;

export const settingsModalShadow = { boxShadow: '0px 18px 50px rgba(0,0,0,0.18)' } satisfies ViewStyle;

export const settingsContentPadding = { paddingTop: 8, paddingHorizontal: 20, paddingBottom: 140 } satisfies ViewStyle;

export const settingsHeaderPadding = { paddingHorizontal: 24, paddingBottom: 16 } satisfies ViewStyle;

/** Between the system's bar and a page's header. */
export const SETTINGS_HEADER_TOP = 7;

/** Stands where a name or a value is missing. */
export const NO_VALUE = '—';
