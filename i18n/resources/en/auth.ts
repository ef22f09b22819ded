export const auth = {
  'velta-login-code-sent': 'Verification code sent. Enter the code on the next step.',
  'velta-native-send-code-timeout': 'Request timed out. Please try again.',
  sessionEndedMaybeOtherDevice:
    'Your session has ended. You may have signed in on another device. Please log in again.',
};
