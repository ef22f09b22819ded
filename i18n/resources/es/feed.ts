/*
 * Spanish texts for the feed: the age of a post, the answers to a hot take and the daily brief.
 * The names in double braces are filled by the caller, so they must stay as they are in English.
 */
import type { feed as english } from '@/i18n/resources/en/feed';

/**
 * Each `postTime` key names the upper limit of its range and takes its own unit:
 * `lessThan60Minute` with `minute` 5 gives "Hace 5 min".
 */
export const feed: typeof english = {
  postTime: {
    lessThan1Minute: 'Ahora mismo',
    lessThan60Minute: 'Hace {{minute}} min',
    lessThan1Day: 'Hace {{hour}} h',
    lessThan2Day: 'Ayer {{date}}',
    lessThan10Day: 'Hace {{day}} días',
  },
  hotTradesEmpty: 'Sin datos',
  hotTakeAnalyzeStrategy: 'Analizar estrategia de trading',
  hotTakeAgree: 'De acuerdo',
  hotTakeDisagree: 'En desacuerdo',
  hotTakeAskVelta: 'Preguntar a Velta',
  dailyBrief: {
    sectionTitle: 'Tu resumen diario de cartera',
    dailyBriefEmpty: 'No hay resumen diario de cartera',
    todayDate: 'Hoy · {{date}}',
    yesterdayDate: 'Ayer · {{date}}',
    prevLabel: 'Resumen anterior',
    nextLabel: 'Resumen siguiente',
  },
  favoritesEmpty: 'Aún no has guardado nada',
};
