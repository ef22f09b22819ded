export {
  GlassSurface as HomeGlassSurface,
  type GlassSurfaceProps as HomeGlassSurfaceProps,
} from '@/shell/ui-kit/glass/GlassSurface';
export {
  getLiquidGlassView as getNativeLiquidGlassView,
  shouldUseNativeLiquidGlass,
} from '@/shell/ui-kit/glass/liquidGlass';
