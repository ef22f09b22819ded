/** Sizes and colours of the welcome screen. */
export const AUTH_WELCOME = {
  bg: '#000000',
  horizontalPad: 32,
  topPad: 60,
  contentBottomPad: 56,
  buttonBottomPad: 24,
  titleSize: 52,
  titleLine1LineHeight: 58,
  titleLine2Size: 43,
  titleLine2LineHeight: 52,
  titleLine2MarginTop: 8,
  titleMaxWidth: 312,
  ctaPadV: 18,
  ctaFontSize: 16,
  ctaPressScale: 0.975,
  /** Share of the window's height. */
  bottomFadeHeightRatio: 0.58,
  /** Height of the intro for each point of width. */
  carouselAspectRatio: 503 / 375,
  foregroundZIndex: 36,
  layerVideo: 5,
  layerBottomFade: 14,
} as const;

/** Milliseconds. */
export const AUTH_WELCOME_TIMING = { liquidButtonGlow: 6000 } as const;

/** From top to bottom; only the alpha counts. */
export const AUTH_WELCOME_VIDEO_MASK = {
  colors: ['#ffffff', '#ffffff', 'rgba(255,255,255,0.86)', 'rgba(255,255,255,0.38)', 'rgba(255,255,255,0)'],
  locations: [0, 0.76, 0.84, 0.94, 1],
} as const;

/** From the bottom edge upwards. */
export const AUTH_WELCOME_BOTTOM_FADE = {
  colors: [
    'rgba(0,0,0,0.96)',
    'rgba(0,0,0,0.84)',
    'rgba(0,0,0,0.50)',
    'rgba(0,0,0,0.20)',
    'rgba(0,0,0,0.06)',
    'rgba(0,0,0,0)',
  ],
  locations: [0, 0.18, 0.44, 0.72, 0.9, 1],
} as const;

export const AUTH_WELCOME_CTA = {
  borderWidth: 1,
  borderColor: 'rgba(255,255,255,0.34)',
  rimHighlightColor: 'rgba(255,255,255,0.58)',
  baseTint: 'rgba(255,255,255,0.11)',
  androidFrostColors: ['rgba(255,255,255,0.18)', 'rgba(255,255,255,0.06)', 'rgba(255,255,255,0.12)'],
  glassDiagonalColors: ['rgba(255,255,255,0.24)', 'rgba(255,255,255,0.08)', 'rgba(255,255,255,0.16)'],
  glassDiagonalLocations: [0, 0.42, 1],
  specularColors: ['rgba(255,255,255,0.56)', 'rgba(255,255,255,0.18)', 'rgba(255,255,255,0)'],
  specularLocations: [0, 0.32, 0.64],
  depthTopColors: ['rgba(255,255,255,0.34)', 'rgba(255,255,255,0.06)', 'rgba(255,255,255,0.16)'],
  depthBottomColors: ['rgba(255,255,255,0.08)', 'rgba(0,0,0,0.16)'],
  labelColor: 'rgba(255,255,255,0.96)',
  labelShadow: 'rgba(255,255,255,0.2)',
} as const;
