import { StyleSheet } from 'react-native';

export const DRAWER_PANEL_BG = '#F8F8F7';
export const DRAWER_MENU_PAD_H = 14;
/** Below the user's card, without and with a bottom inset of the device. */
export const DRAWER_BOTTOM_MARGIN = 18;
export const DRAWER_BOTTOM_MARGIN_ABOVE_SAFE = 10;

export const DRAWER_HISTORY_ITEM = { minHeight: 40, radius: 12, fontSize: 14.4, lineHeight: 17.28 } as const;

/** The menu beside a held row. */
export const DRAWER_HISTORY_FLOAT = {
  panelPadding: 5,
  btnHeight: 36,
  positionOffset: 2,
  hostMinWidth: 150,
  btnMinWidth: 140,
  btnPadH: 12,
  btnGap: 14,
  panelRadius: 15,
  btnRadius: 10,
  btnFontSize: 12.8,
  iconSize: 15,
  dividerInset: 10,
  deleteColor: '#D94A3A',
} as const;

export const DRAWER_SEARCH_ITEM = { radius: 14, snippetRadius: 10, snippetLines: 3 } as const;

const INK = '#000000';
const MUTED = '#999999';
const REGULAR = 'Geist_400Regular';
const MEDIUM = 'Geist_500Medium';
const SEMIBOLD = 'Geist_600SemiBold';

export const drawerMenuStyles = StyleSheet.create({
  list: { flex: 1, backgroundColor: DRAWER_PANEL_BG },
  content: { paddingHorizontal: DRAWER_MENU_PAD_H },
  cell: { backgroundColor: DRAWER_PANEL_BG },
  centred: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: DRAWER_PANEL_BG },
  empty: { paddingTop: 56, textAlign: 'center', fontFamily: REGULAR, fontSize: 14, color: MUTED },
  footer: { height: 52, alignItems: 'center', justifyContent: 'center' },
  footerAtEnd: { height: 16 },
  footerText: { fontFamily: REGULAR, fontSize: 13, color: MUTED },
});

export const drawerSectionLabelStyles = StyleSheet.create({
  label: {
    paddingTop: 16,
    paddingBottom: 8,
    paddingHorizontal: 10,
    fontFamily: SEMIBOLD,
    fontSize: 10,
    letterSpacing: 1.45,
    textTransform: 'uppercase',
    color: MUTED,
  },
});

export const drawerGroupLabelStyles = StyleSheet.create({
  // Over the padding of the list, so that rows vanish beneath it from edge to edge.
  band: {
    marginHorizontal: -DRAWER_MENU_PAD_H,
    paddingHorizontal: DRAWER_MENU_PAD_H + 10,
    paddingTop: 12,
    paddingBottom: 6,
    backgroundColor: DRAWER_PANEL_BG,
  },
  label: { fontFamily: MEDIUM, fontSize: 10.56, lineHeight: 13, letterSpacing: 0.25, color: MUTED },
});

export const drawerHistoryItemStyles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    minHeight: DRAWER_HISTORY_ITEM.minHeight,
    paddingVertical: 8,
    paddingHorizontal: 10,
    borderRadius: DRAWER_HISTORY_ITEM.radius,
  },
  highlighted: { backgroundColor: '#FFFFFF' },
  pressed: { transform: [{ scale: 0.985 }] },
  title: {
    flex: 1,
    fontFamily: MEDIUM,
    fontSize: DRAWER_HISTORY_ITEM.fontSize,
    lineHeight: DRAWER_HISTORY_ITEM.lineHeight,
    color: INK,
  },
  titleSelected: { fontFamily: SEMIBOLD },
});

export const drawerHistoryFloatStyles = StyleSheet.create({
  host: {
    position: 'absolute',
    minWidth: DRAWER_HISTORY_FLOAT.hostMinWidth,
    padding: DRAWER_HISTORY_FLOAT.panelPadding,
    borderRadius: DRAWER_HISTORY_FLOAT.panelRadius,
    borderWidth: 0.5,
    borderColor: 'rgba(0,0,0,0.08)',
    backgroundColor: '#FFFFFF',
    boxShadow: '0px 10px 28px rgba(0,0,0,0.12), 0px 2px 6px rgba(0,0,0,0.05)',
  },
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: DRAWER_HISTORY_FLOAT.btnGap,
    minWidth: DRAWER_HISTORY_FLOAT.btnMinWidth,
    height: DRAWER_HISTORY_FLOAT.btnHeight,
    paddingHorizontal: DRAWER_HISTORY_FLOAT.btnPadH,
    borderRadius: DRAWER_HISTORY_FLOAT.btnRadius,
  },
  buttonPressed: { backgroundColor: 'rgba(0,0,0,0.05)' },
  label: { fontFamily: SEMIBOLD, fontSize: DRAWER_HISTORY_FLOAT.btnFontSize, color: INK },
  divider: {
    height: 0.5,
    marginHorizontal: DRAWER_HISTORY_FLOAT.dividerInset,
    backgroundColor: 'rgba(0,0,0,0.08)',
  },
});

export const drawerHistoryDeleteModalStyles = StyleSheet.create({
  card: { alignSelf: 'center', width: 288, overflow: 'hidden', borderRadius: 20, backgroundColor: '#FFFFFF' },
  title: {
    paddingVertical: 26,
    paddingHorizontal: 22,
    textAlign: 'center',
    fontFamily: SEMIBOLD,
    fontSize: 17,
    lineHeight: 22,
    color: INK,
  },
  buttons: {
    flexDirection: 'row',
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: 'rgba(0,0,0,0.14)',
  },
  button: { flex: 1, height: 50, alignItems: 'center', justifyContent: 'center' },
  buttonPressed: { backgroundColor: 'rgba(0,0,0,0.04)' },
  split: { width: StyleSheet.hairlineWidth, backgroundColor: 'rgba(0,0,0,0.14)' },
  label: { fontFamily: MEDIUM, fontSize: 15, color: INK },
  deleteLabel: { fontFamily: SEMIBOLD, color: DRAWER_HISTORY_FLOAT.deleteColor },
});

/** The bar that holds a search field: magnifier, input, and where there is one a text to cancel. */
export const drawerInlineSearchStyles = StyleSheet.create({
  bar: {
    width: '100%',
    height: 40,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingLeft: 13,
    paddingRight: 10,
    borderRadius: 16,
    borderWidth: 1,
    borderColor: 'rgba(0,0,0,0.04)',
    backgroundColor: '#f2f2f3',
  },
  barDark: { borderColor: 'rgba(255,255,255,0.08)', backgroundColor: '#242426' },
  input: { flex: 1, minWidth: 0, height: 40, padding: 0, fontSize: 16, color: '#000000' },
  inputDark: { color: '#ffffff' },
  cancel: { paddingHorizontal: 4, fontSize: 14, color: '#636366' },
});

export const drawerSearchSectionLabelStyles = StyleSheet.create({
  wrapper: { paddingHorizontal: 4 },
});

export const drawerSearchResultStyles = StyleSheet.create({
  row: { gap: 7, marginBottom: 4, padding: 10, borderRadius: DRAWER_SEARCH_ITEM.radius },
  rowPressed: { backgroundColor: 'rgba(0,0,0,0.04)' },
  title: { paddingHorizontal: 2, fontFamily: SEMIBOLD, fontSize: 14.4, lineHeight: 18, color: INK },
  snippetBox: {
    paddingVertical: 9,
    paddingHorizontal: 12,
    borderRadius: DRAWER_SEARCH_ITEM.snippetRadius,
    backgroundColor: '#FFFFFF',
  },
  snippet: { fontFamily: REGULAR, fontSize: 13, lineHeight: 19, color: '#636366' },
  hint: { paddingVertical: 10, paddingHorizontal: 14, fontFamily: REGULAR, fontSize: 14, lineHeight: 20, color: MUTED },
});
