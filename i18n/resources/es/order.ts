/*
 * Spanish names of the order states, keyed by the status code as a string: `order:status.2` gives
 * "Ejecutada". The codes jump from 9 to 15.
 */
import type { order as english } from '@/i18n/resources/en/order';

export const order: typeof english = {
  status: {
    '0': 'Enviada',
    '1': 'Ejecutada en parte',
    '2': 'Ejecutada',
    '3': 'Cancelando',
    '4': 'Ejecutada en parte, cancelada',
    '5': 'Cancelada',
    '6': 'Error al enviar',
    '7': 'Error',
    '8': 'Caducada',
    '9': 'Error al cancelar',
    '15': 'Desconocido',
  },
};
