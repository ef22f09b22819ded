const LIFT = '0px 8px 24px 0px rgba(0,0,0,0.05)';

/** The shadows of the cards, by card and element. */
export const styles = {
  symbol: { logo: { boxShadow: '0px 4px 12px 0px rgba(0,0,0,0.06)' } },
  order: {
    frame: { boxShadow: LIFT },
    glass: { boxShadow: 'inset 0px 2px 4px 1px #ffffff, inset 0px -2px 4px 1px rgba(255,255,255,0.3)' },
  },
  aiPortfolio: { frame: { boxShadow: `${LIFT}, inset 0px 1px 0px 1px rgba(255,255,255,0.9)` } },
} as const;

export const CHAT_CARD_CAROUSEL = {
  scrollXWithoutBar: 'grow-0',
  scrollGuruNative: 'pb-2',
} as const;

const rowValue = 'ml-auto max-w-full shrink-0 text-right font-semibold text-ink';
const select = 'h-[22px] w-[22px] shrink-0 items-center justify-center rounded-[8px] border';
const statusPill = 'min-h-6 flex-row items-center justify-center rounded-full border px-[9px]';

/**
 * The classes of the cards' elements. A box hands no typography down to its text, which has an entry of its own.
 * Of two classes for one property neither is sure to win, so a variant of an entry stands in its place.
 */
export const CHAT_CARD_CLASS = {
  stockRow: 'w-full',
  stockRowSingleNative: 'mt-4',
  stockRowMultiNative: 'mt-[14px]',
  stockCard: 'flex-row items-center gap-3 rounded-[22px] border border-line bg-surface p-4 shadow-card',
  stockCode: 'text-[13px] leading-[15px] font-bold tracking-[0.3px] text-ink uppercase',
  stockPrice: 'mt-1 text-[11px] leading-[13.2px] font-medium text-ink-mute',
  stockCarouselCardNative:
    'w-24 shrink-0 items-start gap-[5px] rounded-[16px] border border-line bg-surface px-2.5 pt-3 pb-2.5 shadow-tile',
  stockCarouselCodeNative: 'text-[12px] leading-[13.8px] font-bold text-ink uppercase',
  stockCarouselPriceNative: 'text-[10.5px] leading-[12.6px] font-medium text-ink-mute',

  changePill: 'flex-row items-center self-center rounded-full px-[9px] py-1.5',
  changePillMulti: 'shrink-0 flex-row items-center self-start rounded-[6px] px-1.5 py-0.5',
  changePillMultiNative: 'shrink-0 rounded-[6px] px-1.5 py-0.5',
  changePillUp: 'bg-up-tint',
  changePillUpText: 'text-up-ink',
  changePillDown: 'bg-down-tint',
  changePillDownText: 'text-down-ink',

  orderCardSingle: 'w-full shrink-0 overflow-hidden rounded-[20px] border border-line bg-surface',
  orderCardMultiFrame: 'w-[282px] shrink-0 overflow-hidden rounded-[20px]',
  orderCardMultiGlass: 'shadow-card',
  orderCard: 'w-[282px] shrink-0 overflow-hidden rounded-[20px] border border-line bg-surface shadow-card',
  orderCardSelected: '-top-0.5 shadow-card-selected',
  orderCardHeader: 'flex-row items-center gap-3 border-b border-line px-4 pt-4 pb-[14px]',
  orderHeaderLogo:
    'h-8 w-8 shrink-0 items-center justify-center overflow-hidden rounded-[9px] border border-line bg-surface',
  orderHeaderLogoImg: 'h-full w-full rounded-[9px]',
  orderHeaderName: 'text-[15.2px] leading-[20px] font-bold tracking-[-0.15px] text-ink',
  orderHeaderProduct: 'mt-0.5 font-mono text-[12px] leading-[16px] text-ink-soft',
  orderDirectionTag: 'shrink-0 rounded-[8px] px-2.5 py-1',
  orderDirectionTagText: 'text-[11px] leading-[16.5px] font-bold',
  orderSelect: `${select} border-black/13 bg-white/76 shadow-[inset_0_1px_0_rgba(255,255,255,0.9)]`,
  orderSelectChecked: `${select} border-up bg-up`,
  orderSelectText: 'text-[13px] leading-[16px] font-black text-white',
  orderRows: 'px-4 pt-1 pb-3',
  orderRow: 'flex-row flex-wrap items-center justify-between gap-x-2 border-line py-[9px]',
  orderRowLabel: 'shrink text-[12px] leading-[18px] font-medium text-ink-mute',
  orderRowValue: `${rowValue} text-[12px] leading-[18px]`,
  orderRowValueAccent: `${rowValue} font-mono text-[13px] leading-[18px]`,
  orderRowValueProgress: `${rowValue} font-mono text-[13px] leading-[18px] tracking-[0.1px]`,
  orderStatusPill: `${statusPill} border-line bg-sunken`,
  orderStatusPillFilled: `${statusPill} border-[rgba(29,185,106,0.22)] bg-up-tint`,
  orderStatusPillFailed: `${statusPill} border-[rgba(224,53,53,0.22)] bg-down-tint`,
  orderStatusPillText: 'text-[11px] leading-[14px] font-bold',
  orderConfirmBtnNative: 'h-12 overflow-hidden rounded-[14px]',
  ticketEditBtn: 'h-7 w-7 shrink-0 items-center justify-center rounded-[8px]',

  guruAvatar:
    'h-[42px] w-[42px] shrink-0 overflow-hidden rounded-full border-2 border-white/90 bg-sunken shadow-[0_2px_8px_rgba(0,0,0,0.1)]',
  guruAvatarImg: 'h-full w-full',
  guruName: 'text-[14.08px] leading-[18px] font-bold text-ink',
  guruReturnLabel: 'shrink text-[9px] font-medium tracking-[0.3px] text-ink-mute',
} as const;
