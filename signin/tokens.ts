/** Colours and sizes of the sign-in screens. Text fields and the captcha elsewhere share a few of them. */

export const AUTH_INPUT_PLACEHOLDER = '#b4b4bf';
export const LOGIN_INPUT_PLACEHOLDER_LIGHT = '#c3c3c3';
export const LOGIN_INPUT_PLACEHOLDER_DARK = '#535353';
export const LOGIN_ACCENT = '#6a00e1';

export const AUTH_INK = '#0a0a0a';
export const AUTH_TARGET = '#56565e';
export const AUTH_RESEND_MUTED = '#8b8b96';
export const AUTH_HELPER = '#9a9aa4';

export const LOGIN_FIELD_INPUT_FG_LIGHT = '#0a0a0a';
export const LOGIN_FIELD_INPUT_FG_DARK = '#ffffff';

export const TEXT_INPUT_CARET = '#000000';
/** Given to every text field, so that the system's accent colour never shows. */
export const TEXT_INPUT_CARET_PROPS = {
  cursorColor: TEXT_INPUT_CARET,
  selectionColor: 'rgba(122,122,132,0.4)',
  selectionHandleColor: TEXT_INPUT_CARET,
} as const;

export const AUTH_TABS = {
  width: 164,
  pad: 4,
  radius: 16,
  tabRadius: 12,
  tabHeight: 30,
  tabPadH: 12,
  outerBg: 'rgba(255,255,255,0.62)',
  outerBorder: 'rgba(0,0,0,0.045)',
  outerShadow: { offsetY: 8, radius: 22, opacity: 0.045 },
  outerInsetTop: 'rgba(255,255,255,0.84)',
  activeBg: 'rgba(255,255,255,0.96)',
  activeShadow: { offsetY: 4, radius: 14, opacity: 0.075 },
  activeInsetTop: 'rgba(255,255,255,1)',
  inactive: '#8e8e9a',
  ink: '#0a0a0a',
} as const;

export const AUTH_BTN_BG = '#080808';
export const AUTH_BTN_DISABLED_OPACITY = 0.32;

export const AUTH_OTP_CELL = {
  size: 50,
  gap: 8,
  radius: 15,
  border: 'rgba(0,0,0,0.085)',
  bg: 'rgba(255,255,255,0.78)',
  fontSize: 20,
  dropShadow: { offsetY: 1, radius: 3, opacity: 0.035 },
  insetTop: 'rgba(255,255,255,0.96)',
  focusBorder: '#0a0a0a',
  focusRing: 'rgba(10,10,10,0.07)',
  focusInsetTop: 'rgba(255,255,255,1)',
} as const;
export const AUTH_OTP_ERROR_BORDER = 'rgba(224, 53, 53, 0.72)';
export const AUTH_OTP_ERROR_BG = 'rgba(255, 245, 245, 0.9)';

/** How long the same person must wait for another code. */
export const LOGIN_RESEND_COOLDOWN_SECONDS = 60;

export const LOGIN_SHEET_HANDLE_DARK = '#606060';
export const LOGIN_SHEET_ROW_MUTED_DARK = '#797979';

/** Each face is registered under its own family name. */
export const AUTH_FONT = {
  sans: 'Inter_400Regular',
  sansMedium: 'Inter_500Medium',
  sansSemibold: 'Inter_600SemiBold',
  inputSerif: 'SourceSerif4_500Medium',
  displaySerif: 'PlayfairDisplay_500Medium',
  displaySerifRegular: 'PlayfairDisplay_400Regular',
} as const;

interface TypeSize {
  size: number;
  lineHeight: number;
  letterSpacing?: number;
}

export const AUTH_TYPE = {
  tab: { size: 12, lineHeight: 12 },
  hintEmail: { size: 31, lineHeight: 35 },
  hintPhone: { size: 28, lineHeight: 32 },
  continueBtn: { size: 15, lineHeight: 18 },
  socialBtn: { size: 13, lineHeight: 16 },
  divider: { size: 10.5, lineHeight: 14, letterSpacing: 1.4 },
  terms: { size: 10.5, lineHeight: 16 },
  fieldError: { size: 11.5, lineHeight: 14 },
  dialCode: { size: 13, lineHeight: 30 },
  otpTitle: { size: 37, lineHeight: 44, letterSpacing: -0.7 },
  otpTarget: { size: 13.5, lineHeight: 20 },
  otpCell: { size: 20, lineHeight: 24 },
  otpResend: { size: 12.5, lineHeight: 18 },
  otpHelper: { size: 12, lineHeight: 18 },
  toast: { size: 13, lineHeight: 20 },
  welcomeTitle1: { size: 52, lineHeight: 58 },
  welcomeTitle2: { size: 43, lineHeight: 52 },
  welcomeCta: { size: 16, lineHeight: 20, letterSpacing: 0.2 },
} as const satisfies Record<string, TypeSize>;

/** A row of the type scale as text style. */
export const authTextStyle = (fontFamily: string, { size, lineHeight, letterSpacing }: TypeSize) => ({
  fontFamily,
  fontSize: size,
  lineHeight,
  ...(letterSpacing !== undefined && { letterSpacing }),
});

interface ShadowSpec {
  offsetY: number;
  radius: number;
  opacity: number;
}

export const softShadow = ({ offsetY, radius, opacity }: ShadowSpec) => ({
  boxShadow: `0px ${offsetY}px ${radius}px rgba(0,0,0,${opacity})`,
});

// The caret is black on dark fields too.
export const getTextInputCaretColors = (_isDark?: boolean) => TEXT_INPUT_CARET_PROPS;

export const getAuthHintInputColors = (isDark: boolean) => ({
  color: isDark ? LOGIN_FIELD_INPUT_FG_DARK : LOGIN_FIELD_INPUT_FG_LIGHT,
  ...TEXT_INPUT_CARET_PROPS,
});
