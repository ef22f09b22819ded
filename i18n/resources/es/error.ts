/*
 * Spanish messages for failures, looked up in the `error` namespace with the error code as the
 * key. Codes are strings here, so a lookup of `1000003` finds the text about the password. A code
 * that neither this table nor the English one holds gives the default of the caller.
 */
import type { error as english } from '@/i18n/resources/en/error';

/**
 * `mysterious_error` needs a `code` value: with 42 it ends in "Código: 42". Two codes may share
 * one text, as 100014 and 101004 do, but each needs its own entry.
 */
export const error: typeof english = {
  '401': 'Tu sesión ha caducado. Inicia sesión de nuevo.',
  '503': 'La red es inestable. Comprueba la conexión e inténtalo de nuevo.',
  '100014': 'Demasiados intentos con el código de verificación. Inténtalo más tarde.',
  '101004': 'Demasiados intentos con el código de verificación. Inténtalo más tarde.',
  '1000003': 'Introduce la contraseña correcta',
  '1000009': 'Introduce la cuenta correcta',
  '1000032': 'Esta cuenta ya está vinculada',
  '1000093': 'La contraseña anterior no coincide',
  '1010002': 'Demasiados envíos. Inténtalo de nuevo en 10 minutos.',
  '1010005': 'La verificación ha fallado. Inténtalo de nuevo.',
  '1011007': 'En esta región solo se admite el registro por correo electrónico.',
  '1030004': 'La contraseña nueva debe ser diferente',
  '1600001': 'Esta función aún no está disponible.',
  '1600002': 'Conecta primero tu cuenta de Quintara.',
  '1600004': 'Esta cuenta de Quintara está vinculada a otra cuenta de Velta. Desconéctala primero.',
  mysterious_error: 'Se ha producido un error desconocido. Ponte en contacto con atención al cliente. Código: {{code}}',
};
