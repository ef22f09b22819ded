/*
 * Spanish texts about sign-in codes and ended sessions. The English object gives the type, so a
 * key that is missing or misspelt here fails the type check.
 */
import type { auth as english } from '@/i18n/resources/en/auth';

export const auth: typeof english = {
  'velta-login-code-sent': 'Código de verificación enviado. Introdúcelo en el siguiente paso.',
  'velta-native-send-code-timeout': 'La solicitud ha tardado demasiado. Inténtalo de nuevo.',
  sessionEndedMaybeOtherDevice:
    'Tu sesión ha terminado. Es posible que hayas iniciado sesión en otro dispositivo. Inicia sesión de nuevo.',
};
