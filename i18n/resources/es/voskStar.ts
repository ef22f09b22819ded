/*
 * Spanish texts for the trades of a VoskStar, partly whole sentences and partly phrases that are
 * put into the `{{side}}` place of a template.
 */
import type { voskStar as english } from '@/i18n/resources/en/voskStar';

/**
 * The phrases under `side` end in "de" so that a name can follow: "Compra de" and "ABC" in `trade`
 * give "Compra de ABC". Under `buy`, `close` means buying back a short position; under `sell`, it
 * means selling what is held.
 */
export const voskStar: typeof english = {
  momentInvisible: 'Este VoskStar tiene su actividad en privado',
  mysterious: 'Ha hecho operaciones secretas',
  buy: 'Compró',
  sell: 'Vendió',
  calbrinBear: 'Calbrin Bear',
  calbrinBull: 'Calbrin Bull',
  secret: {
    option: '{{side}} un {{name}} secreto',
    stock: '{{side}} una acción secreta',
  },
  trade: '{{side}} {{name}}',
  side: {
    buy: {
      open: {
        heavily: 'Compra fuerte de',
        buy: 'Compra de',
      },
      close: {
        fullClosing: 'Recompra total de',
        closeBuy: 'Recompra de',
      },
    },
    sell: {
      open: {
        heavily: 'Gran venta en corto de',
        shortSell: 'Venta en corto de',
      },
      close: {
        fullClosing: 'Cierre total de',
        close: 'Cierre de',
      },
    },
  },
  monthYieldRate: 'P/G 1 mes',
};
