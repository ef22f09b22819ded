/*
 * Lays out the frame around a code form: the children sit in a scroll area on the sign-in page,
 * and captchaModal is drawn beside the background, outside that scroll area. A counter of returns
 * to the app is the key of the outermost element, so each return mounts everything below it again.
 * The style sheet here serves the form that fills the frame.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { AppState, KeyboardAvoidingView, StyleSheet } from 'react-native';

import { AuthFormScroll, AuthLoginBackground, AuthLoginPage } from '../AuthLoginPage';
import { AUTH_FONT, AUTH_HELPER, AUTH_INK, AUTH_RESEND_MUTED, AUTH_TARGET, AUTH_TYPE, authTextStyle } from '../tokens';

interface AuthVerifyCodeScreenShellProps {
  headerInset: number;
  paddingTop: number;
  paddingBottom: number;
  captchaModal?: ReactNode;
  children?: ReactNode;
}

/**
 * The frame of the screens that ask for a code. Its content is built anew whenever the app comes back from
 * another one: a field that lost the keyboard there does not get it back otherwise.
 */
export function AuthVerifyCodeScreenShell({
  headerInset,
  paddingTop,
  paddingBottom,
  captchaModal,
  children,
}: AuthVerifyCodeScreenShellProps) {
  const [activations, setActivations] = useState(0);
  // State held inside children or captchaModal is lost when the count changes. What must survive,
  // such as the typed digits, has to live in the component that renders this shell.
  useEffect(() => {
    const activation = AppState.addEventListener('change', (state) => {
      if (state === 'active') setActivations((count) => count + 1);
    });
    return () => activation.remove();
  }, []);

  return (
    <KeyboardAvoidingView key={activations} style={{ flex: 1 }}>
      <AuthLoginBackground>
        <AuthLoginPage headerInset={headerInset}>
          <AuthFormScroll contentContainerStyle={{ paddingTop, paddingBottom }}>{children}</AuthFormScroll>
        </AuthLoginPage>
      </AuthLoginBackground>
      {captchaModal}
    </KeyboardAvoidingView>
  );
}

/**
 * The resend row has a fixed height, so the helper below it does not move when the countdown gives
 * way to the button.
 */
export const authVerifyCodeStyles = StyleSheet.create({
  scrollContent: { flexGrow: 1 },
  headingBlock: { marginBottom: 28, flexShrink: 0 },
  title: { ...authTextStyle(AUTH_FONT.displaySerif, AUTH_TYPE.otpTitle), fontWeight: '500', color: AUTH_INK },
  target: { ...authTextStyle(AUTH_FONT.sans, AUTH_TYPE.otpTarget), marginTop: 10, maxWidth: 320, color: AUTH_TARGET },
  resendRow: { flexDirection: 'row', alignItems: 'center', height: 20, marginBottom: 18, flexShrink: 0 },
  resendCountdown: { ...authTextStyle(AUTH_FONT.sans, AUTH_TYPE.otpResend), color: AUTH_RESEND_MUTED },
  resendAction: { ...authTextStyle(AUTH_FONT.sansSemibold, AUTH_TYPE.otpResend), color: AUTH_INK },
  helper: { ...authTextStyle(AUTH_FONT.sans, AUTH_TYPE.otpHelper), maxWidth: 286, color: AUTH_HELPER, flexShrink: 0 },
});
