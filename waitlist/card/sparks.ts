/** From blue to white. */
const PALETTE = [
  { rgb: '80,140,255', pixel: 0.9, particle: 0.94 },
  { rgb: '130,190,255', pixel: 0.7, particle: 0.76 },
  { rgb: '255,255,255', pixel: 0.6, particle: 0.68 },
  { rgb: '100,160,255', pixel: 0.8, particle: 0.84 },
  { rgb: '160,210,255', pixel: 0.5, particle: 0.56 },
] as const;

/**
 * Fixed for each burst, so the ids in a burst run from 0 to 35.
 */
const PARTICLE_COUNT = 36;

/**
 * `least` can come up, while `most` is the open end of the range; `anyColor` relies on this to
 * stay inside the palette.
 */
const between = (least: number, most: number) => least + Math.random() * (most - least);
/**
 * With five entries the draw lies from 0 up to 5, and rounding down gives 0 to 4: a draw of 3.7
 * picks entry 3.
 */
const anyColor = () => PALETTE[Math.floor(between(0, PALETTE.length))] ?? PALETTE[0];
const glowOf = (radius: number, rgb: string, opacity: number) => `0px 0px ${radius}px rgba(${rgb},${opacity})`;

/**
 * Shared by all pixels of the module and raised before use, so the first pixel gets id 2 and no
 * later one repeats it.
 */
let lastPixelId = 1;

/** Its place is given in percent of the layer. */
export function createPixel() {
  const size = between(3, 8);
  // The colour varies but the glow does not: it stays the first palette blue. A size of 5 gives a
  // 10px glow at 0.9 * 0.85 = 0.765.
  const { rgb, pixel: opacity } = anyColor();
  return {
    id: ++lastPixelId,
    left: between(2, 98),
    bottom: between(55, 85),
    size,
    color: `rgba(${rgb},${opacity})`,
    glow: glowOf(size * 2, PALETTE[0].rgb, PALETTE[0].pixel * 0.85),
    durationMs: between(1800, 4300),
  };
}

export type Pixel = ReturnType<typeof createPixel>;

/**
 * Unlike a pixel's, `left` is in the unit of `layerWidth`: a layer 300 wide gives 48 to 252. The
 * id is only the index in its burst, so two bursts share ids.
 */
function createParticle(id: number, layerWidth: number) {
  const size = between(5, 12);
  const { rgb, particle: opacity } = anyColor();
  return {
    id,
    left: layerWidth * between(0.16, 0.84),
    bottom: between(8, 20),
    size,
    color: `rgba(${rgb},${opacity})`,
    glow: glowOf(size * 1.3, rgb, opacity * 0.9),
    dx: between(-115, 115),
    rise: -between(135, 325),
    spin: between(-55, 55),
    durationMs: between(1050, 1750),
    delayMs: between(0, 180),
  };
}

export type Particle = ReturnType<typeof createParticle>;

export const createBurst = (layerWidth: number) =>
  Array.from({ length: PARTICLE_COUNT }, (_, id) => createParticle(id, layerWidth));

/** A glowing square, centred on its `left`. */
export const squareStyle = ({ size, color, glow }: Pixel | Particle) =>
  ({
    position: 'absolute',
    width: size,
    height: size,
    marginLeft: -size / 2,
    borderRadius: 1,
    backgroundColor: color,
    boxShadow: glow,
  }) as const;

// The steps in both curves are meant: they make the squares twinkle.

export function pixelOpacity(progress: number) {
  'worklet';
  // Halfway up the ramp, 0.06 gives 0.5. Just past 0.85 the value falls from 1 to about 0.5, then
  // runs down to 0 at the end.
  if (progress < 0.12) return progress / 0.12;
  return progress <= 0.85 ? 1 : ((1 - progress) / 0.15) * 0.5;
}

export function particleOpacity(progress: number) {
  'worklet';
  // The ramp nears 1 at 0.12, then the value drops to 0.86 and holds. Just past 0.68 it jumps back
  // to almost 1 and fades: 0.84 gives 0.5.
  if (progress < 0.12) return progress / 0.12;
  return progress <= 0.68 ? 0.86 : (1 - progress) / 0.32;
}
