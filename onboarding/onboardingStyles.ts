import { StyleSheet } from 'react-native';

import { absoluteFillObject } from '@/service/utils/absoluteFillObject';

const REGULAR = 'Geist_400Regular';
const MEDIUM = 'Geist_500Medium';
const SEMIBOLD = 'Geist_600SemiBold';

const INK = '#202125';
const GREY = '#777985';
const RED = '#B54444';
const CHECKED = '#111214';
export const PLACEHOLDER_COLOR = '#A4A6B0';

const centred = { alignItems: 'center', justifyContent: 'center' } as const;
const row = { flexDirection: 'row', alignItems: 'center' } as const;
/** On a wide window the questionnaire keeps to the middle. */
const column = { width: '100%', maxWidth: 560, alignSelf: 'center', paddingHorizontal: 28 } as const;
const heading = { fontFamily: SEMIBOLD, color: INK, textAlign: 'center' } as const;
const small = { fontFamily: REGULAR, fontSize: 12, lineHeight: 18, color: GREY } as const;

export const onboardingStyles = StyleSheet.create({
  page: { flex: 1, backgroundColor: '#FAFAFA' },
  fill: { flex: 1 },
  content: { ...column, flexGrow: 1, paddingTop: 22, paddingBottom: 28 },
  contentCentred: { justifyContent: 'center', paddingTop: 20 },
  contentAtTop: { paddingTop: 20, paddingBottom: 10 },

  header: { ...column, ...row, gap: 18, height: 44 },
  back: { ...centred, width: 44, height: 44, marginHorizontal: -4, borderRadius: 22 },
  backDisc: {
    ...centred,
    width: 36,
    height: 36,
    borderRadius: 18,
    backgroundColor: 'rgba(255,255,255,.8)',
    borderWidth: 1,
    borderColor: 'rgba(0,0,0,.06)',
  },
  track: { flex: 1, height: 3, borderRadius: 2, overflow: 'hidden', backgroundColor: 'rgba(110,100,200,.12)' },
  bar: { height: 3, borderRadius: 2 },
  counter: { ...row, gap: 7 },
  counterCurrent: { fontFamily: SEMIBOLD, fontSize: 15, color: INK, fontVariant: ['tabular-nums'] },
  counterStroke: { width: 1, height: 10, backgroundColor: '#B9BAC4', transform: [{ rotate: '22deg' }] },
  counterTotal: { fontFamily: REGULAR, fontSize: 11, color: GREY, fontVariant: ['tabular-nums'] },

  actions: { ...column, paddingTop: 10 },
  error: { ...small, fontSize: 13, color: RED, textAlign: 'center', marginBottom: 10 },
  button: { ...centred, flexDirection: 'row', gap: 10, height: 50, borderRadius: 16, backgroundColor: INK },
  buttonPressed: { opacity: 0.85 },
  buttonDisabled: { opacity: 0.32 },
  buttonText: { fontFamily: SEMIBOLD, fontSize: 15, color: '#FFFFFF' },
  turned: { transform: [{ rotate: '180deg' }] },
  skip: { ...centred, minHeight: 44 },
  skipText: { ...small, fontSize: 13 },

  intro: { alignItems: 'center', gap: 22, marginBottom: 6 },
  companionSlot: { ...centred, width: '100%', height: 64 },
  title: { ...heading, fontSize: 25, lineHeight: 32, letterSpacing: -0.5 },
  feedback: { fontFamily: REGULAR, fontSize: 14, lineHeight: 23, minHeight: 46, color: GREY, textAlign: 'center' },
  feedbackAnswered: { fontFamily: MEDIUM, color: '#525361' },
  multiHint: { ...small, fontSize: 11, textAlign: 'right', marginBottom: 8 },
  options: { gap: 12 },
  grid: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', rowGap: 12 },
  gridCell: { width: '48%' },

  card: {
    ...row,
    gap: 12,
    minHeight: 77,
    paddingVertical: 15,
    paddingHorizontal: 15,
    borderRadius: 20,
    borderWidth: 1,
    borderColor: 'rgba(0,0,0,.06)',
    boxShadow: '0 6px 18px rgba(32,33,60,0.045)',
  },
  cardNarrow: { paddingHorizontal: 12 },
  cardCompact: { minHeight: 70, paddingVertical: 12 },
  cardChecked: { borderColor: '#45464A', boxShadow: '0 8px 22px rgba(32,33,60,0.065)' },
  cardPressed: { transform: [{ scale: 0.986 }] },
  cardFill: { ...absoluteFillObject, borderRadius: 19, overflow: 'hidden', pointerEvents: 'none' },
  iconBox: { ...centred, width: 36, height: 38, borderRadius: 11, borderWidth: 1 },
  iconBoxChecked: { backgroundColor: 'rgba(255,255,255,.9)', borderColor: 'rgba(0,0,0,.18)' },
  optionTitle: { fontFamily: SEMIBOLD, fontSize: 14, lineHeight: 20, color: INK },
  optionQualifier: { fontFamily: REGULAR, fontSize: 12, color: GREY },
  optionDescription: { ...small, fontSize: 11, lineHeight: 16, marginTop: 4 },
  check: { width: 18, height: 18, borderRadius: 9, borderWidth: 1, borderColor: 'rgba(0,0,0,.2)' },
  checkChecked: { backgroundColor: CHECKED, borderColor: CHECKED },
  checkFill: { ...absoluteFillObject, ...centred, margin: -1, borderRadius: 9, backgroundColor: CHECKED },
  checkSquare: { borderRadius: 5 },

  field: { width: '100%', gap: 8, marginTop: 18 },
  fieldLabel: { ...small, fontFamily: MEDIUM, color: '#525361' },
  fieldRow: {
    ...row,
    gap: 10,
    minHeight: 54,
    paddingHorizontal: 16,
    borderRadius: 16,
    borderWidth: 1,
    borderColor: 'rgba(0,0,0,.14)',
    backgroundColor: 'rgba(255,255,255,.9)',
  },
  input: { flex: 1, minWidth: 0, minHeight: 52, padding: 0, fontFamily: REGULAR, fontSize: 16, color: INK },
  fieldHint: small,
  fieldError: { ...small, color: RED },
  unseen: { opacity: 0 },

  centredStep: { width: '100%', maxWidth: 420, alignSelf: 'center', alignItems: 'center', gap: 18 },
  subheading: { ...heading, fontSize: 18, lineHeight: 26, letterSpacing: -0.45 },
  paragraph: { fontFamily: REGULAR, fontSize: 14, lineHeight: 23, color: GREY, textAlign: 'center' },
  nicknameStep: { width: '100%', maxWidth: 344, alignSelf: 'center', alignItems: 'center' },
  nicknameTitle: { ...heading, fontSize: 24, lineHeight: 31, letterSpacing: -0.5, marginTop: 16 },

  preview: {
    width: '100%',
    maxWidth: 282,
    height: 214,
    alignItems: 'center',
    justifyContent: 'space-between',
    marginBottom: 14,
  },
  notice: {
    ...row,
    width: '100%',
    gap: 12,
    padding: 16,
    borderRadius: 20,
    borderWidth: 1,
    borderColor: '#FFFFFF',
    backgroundColor: 'rgba(255,255,255,.86)',
    boxShadow: '0 12px 32px rgba(32,33,60,0.09)',
  },
  noticeIcon: { ...centred, width: 38, height: 38, borderRadius: 12, backgroundColor: '#FBF3E6' },
  noticeHead: { ...row, justifyContent: 'space-between', marginBottom: 4 },
  noticeApp: { ...small, fontFamily: SEMIBOLD, color: INK },
  noticeCaption: { ...small, fontSize: 10 },
});
