// Drawn on a field of 400 × 420, without filters, which the phone cannot show. A card darkens the lower half
// for its text and lays a light at (200, 76): the motifs stand high and take their light from there.

const times = (count: number, draw: (at: number) => string) =>
  Array.from({ length: count }, (_, at) => draw(at)).join('');

/** Between 0 and 1, without a pattern, and always the same for one seed. */
const scatter = (seed: number) => Math.abs((Math.sin(seed * 12.9898) * 43758.5453) % 1);

/**
 * Spreads the colors evenly from top to bottom: four of them stand at 0, 1/3, 2/3 and 1. It needs
 * at least two, since a single one would divide 0 by 0 and give the offset NaN.
 */
const gradient = (id: string, ...colors: string[]) =>
  `<linearGradient id="${id}" x2="0" y2="1">${colors
    .map((color, at) => `<stop offset="${at / (colors.length - 1)}" stop-color="${color}"/>`)
    .join('')}</linearGradient>`;

/**
 * Refers to the gradient "light", which picture defines, so a glow shows only inside a picture.
 */
const glow = (x: number, y: number, radius: number, opacity = 1) =>
  `<circle cx="${x}" cy="${y}" r="${radius}" fill="url(#light)" opacity="${opacity}"/>`;

const stars = (count: number, height: number) =>
  times(count, (at) => {
    // The seeds for x, y and size lie 100 apart, so up to 100 stars share none. Size sets radius
    // and opacity together: small stars are faint, large ones bright.
    const [x, y, size] = [scatter(at + 1) * 400, scatter(at + 101) * height, scatter(at + 201)];
    return `<circle cx="${x}" cy="${y}" r="${0.3 + size * 0.7}" fill="#fff" opacity="${0.2 + size * 0.6}"/>`;
  });

/**
 * Scenes draw in units of 400 × 420, and the stated size is three times that. The ids sky and
 * light are taken here, so a scene must give its own gradients other ids.
 */
const picture = (sky: string[], light: string, scene: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="1200" height="1260" viewBox="0 0 400 420">
${gradient('sky', ...sky)}
<radialGradient id="light"><stop stop-color="${light}" stop-opacity=".9"/><stop offset=".4" stop-color="${light}" stop-opacity=".32"/><stop offset="1" stop-color="${light}" stop-opacity="0"/></radialGradient>
<rect width="400" height="420" fill="url(#sky)"/>${scene}</svg>`;

function chip() {
  const traces = times(11, (at) => {
    // Eleven traces fan out from one side, the sixth one straight. The first starts at y -47.5 and
    // bends by 45 to -92.5.
    const [y, bend, run] = [(at - 5) * 9.5, (at - 5) * 9, 150 + scatter(at + 7) * 110];
    // Outer traces bend sooner, so that every slant ends at x 128: 83 + 45 for the first, 128 + 0
    // for the middle one. Since run is at least 150, the last stretch leads outward.
    const knee = 128 - Math.abs(at - 5) * 9;
    return `<path d="M62 ${y}H${knee}l${Math.abs(bend)} ${bend}H${run}" fill="none" stroke="#4fd8ff" stroke-width="1.3" opacity="${0.3 + scatter(at) * 0.6}"/>
<circle cx="${run}" cy="${y + bend}" r="2.2" fill="#4fd8ff" opacity=".5"/><rect x="56" y="${y - 2.2}" width="14" height="4.4" rx="1" fill="#e8c887"/>`;
  });
  const cores = times(36, (at) => {
    // Six by six, from -39 to 38.6, which stays inside the die's edge at 43.
    const [x, y] = [-39 + (at % 6) * 13.2, -39 + Math.floor(at / 6) * 13.2];
    return `<rect x="${x}" y="${y}" width="11.6" height="11.6" rx="1.5" fill="#fff" opacity="${0.08 + scatter(at + 3) * 0.5}"/>`;
  });
  // Transforms work from right to left: the square is turned first and flattened after, which
  // makes it a diamond lying on the ground. The other order would give a tilted rectangle.
  const flat = (y: number, shapes: string) =>
    `<g transform="translate(200 ${y}) scale(1.1 .64) rotate(45)">${shapes}</g>`;
  const plate = (paint: string) => `<rect x="-58" y="-58" width="116" height="116" rx="8" ${paint}/>`;
  // The chip lies ten units above the board and is drawn later, so the dark plate shows beneath it
  // as thickness.
  return picture(
    ['#06122e', '#0b2f5e', '#071a38', '#030814'],
    '#2f9dff',
    gradient('die', '#8ff0ff', '#3d7bff', '#8a4dff') +
      glow(200, 120, 230, 0.75) +
      flat(128, times(4, (side) => `<g transform="rotate(${side * 90})">${traces}</g>`) + plate('fill="#040b1c"')) +
      flat(
        118,
        `${plate('fill="#11244a" stroke="#79dcff" stroke-width="1.2"')}<rect x="-43" y="-43" width="86" height="86" rx="4" fill="url(#die)"/>${cores}`,
      ),
  );
}

function oilField() {
  // The origin is at the foot of the frame, so scaling keeps the pump on its ground. The rod and
  // the cable follow the beam: at a tilt of 13 the rod's top sinks from -74 to -63.6 and the
  // cable's rises to -89.6.
  const pump = (x: number, y: number, scale: number, tilt: number, color: string) =>
    `<g transform="translate(${x} ${y}) scale(${scale})" fill="${color}" stroke="${color}" stroke-linejoin="round">
<path d="M-22 0L0-72L22 0M-16-20H16M-9-44H9M-16-20L9-44M16-20L-22 0M50-14L47 ${-74 + tilt * 0.8}" fill="none" stroke-width="3"/>
<path d="M-76 0V${-74 - tilt * 1.2}" stroke-width="1.2"/><path d="M-84-4H72V6H-84zM-80-16h8V0h-8zM34 0l6-20h16l6 20z"/><circle cx="52" cy="-22" r="11"/>
<path transform="translate(0 -74) rotate(${tilt})" d="M-60-3H54v7H-60zM-58-20q-22 14-17 44l15-14z"/></g>`;
  // Painted from back to front. Each pump has the color of the hill drawn after it, so the two
  // merge into one silhouette.
  return picture(
    ['#2a1740', '#c2483d', '#ffb25a', '#3a1612', '#0d0606'],
    '#ffc069',
    `${gradient('sun', '#fff6d8', '#ffb347')}${glow(200, 110, 210, 0.85)}<circle cx="200" cy="104" r="52" fill="url(#sun)"/>
${times(7, (at) => `<rect x="${scatter(at + 11) * 420 - 70}" y="${58 + at * 14}" width="${90 + scatter(at + 5) * 90}" height="3" rx="1.5" fill="#ffd9a8" opacity=".22"/>`)}
<path d="M0 176Q60 150 130 172T270 168T400 160V420H0z" fill="#a8452f"/>${pump(60, 190, 0.48, -10, '#5d2019')}
<path d="M0 190Q120 182 220 194T400 186V420H0z" fill="#5d2019"/>${pump(272, 212, 1.2, 13, '#190a0b')}
<path d="M0 222Q140 204 260 212T400 208V420H0z" fill="#190a0b"/>`,
  );
}

function centralBank() {
  const columns = times(8, (at) => {
    // The columns start at 84 and the last ends at 316, inside the hall's 80 to 320.
    const x = 84 + at * 31;
    return `<rect x="${x}" y="134" width="15" height="92" fill="url(#stone)"/><path d="M${x + 4} 138v86M${x + 8} 138v86M${x + 12} 138v86" stroke="#26364a" stroke-width=".7" opacity=".35"/>
<path d="M${x - 3} 130h21v5h-21zM${x - 3} 223h21v5h-21z" fill="#c9cbc4"/>`;
  });
  // Each of the eight steps starts 12 further left and is 24 wider, which keeps them centered on
  // 200. The last runs from -14 to 414, past both edges.
  return picture(
    ['#0a1c33', '#24587a', '#d79a6b', '#16202c', '#070a10'],
    '#ffd9a0',
    `${gradient('stone', '#9fb0bd', '#ffe2b0')}${gradient('hall', '#101b2b', '#c9803c')}${stars(60, 110)}${glow(200, 100, 190, 0.45)}
<path d="M0 150H400V420H0z" fill="#2b3d52"/><path d="M0 146H400v6H0z" fill="#647a8f"/>
${times(20, (at) => `<rect x="${6 + at * 20}" y="168" width="8" height="34" fill="#ffcf8a" opacity="${0.25 + scatter(at + 2) * 0.6}"/>`)}
<rect x="80" y="126" width="240" height="104" fill="url(#hall)"/>${columns}
<path d="M66 114L200 62L334 114z" fill="#c3cdd3"/><path d="M98 109L200 70L302 109z" fill="#71869a"/><circle cx="200" cy="93" r="10" fill="#ffeccb"/>
<path d="M74 114H326v16H74z" fill="#9fb0bd"/>${times(31, (at) => `<rect x="${78 + at * 8}" y="115" width="4" height="4" fill="#4b6076"/>`)}
${times(8, (at) => `<rect x="${70 - at * 12}" y="${228 + at * 8}" width="${260 + at * 24}" height="6" fill="#d8c3a0" opacity="${0.6 - at * 0.07}"/>`)}`,
  );
}

function blocks() {
  // The dotted line below repeats these centers as plain numbers, so a cube that moves needs its
  // point moved there too.
  const places = [
    [-10, 150, 20],
    [74, 112, 24],
    [120, 204, 17],
    [286, 198, 21],
    [330, 84, 22],
    [410, 160, 18],
  ] as const;
  // Drawn one unit large and then scaled. The stroke is divided by the size, so edges come out 0.7
  // wide on small and large cubes alike.
  const cube = (x: number, y: number, size: number, top: string, left: string, right: string) =>
    `<g transform="translate(${x} ${y}) scale(${size})" stroke="#fff" stroke-opacity=".5" stroke-width="${0.7 / size}" stroke-linejoin="round">
<path d="M0-1L.87-.5L0 0L-.87-.5z" fill="${top}"/><path d="M-.87-.5L0 0V1L-.87 .5z" fill="${left}"/><path d="M.87-.5L0 0V1L.87 .5z" fill="${right}"/></g>`;
  return picture(
    ['#150a33', '#3b1a78', '#1b0c3d', '#07040f'],
    '#ff9d4d',
    `${gradient('lit', '#ffd166', '#f08a24')}${gradient('shaded', '#e8862a', '#9c3f1c')}${stars(70, 260)}${glow(200, 122, 190, 0.7)}
${times(3, (at) => `<ellipse cx="200" cy="140" rx="${105 + at * 55}" ry="${40 + at * 24}" fill="none" stroke="#c9a8ff" opacity="${0.4 - at * 0.12}"/>`)}
<path d="M-10 150L74 112L200 124L330 84L410 160L286 198L200 124L120 204z" fill="none" stroke="#ffd08a" stroke-width="1.4" stroke-dasharray="1 5" stroke-linecap="round"/>
${places.map(([x, y, size]) => cube(x, y, size, '#b99bff', '#7448e8', '#4524a3')).join('')}${cube(200, 124, 62, '#ffe9ad', 'url(#lit)', 'url(#shaded)')}`,
  );
}

function highway() {
  const towers = times(26, (at) => {
    // The skyline peaks at tower 17, which gains 46; each step away takes 9 off, and six steps
    // away nothing is left. No tower is higher than 94.
    const [x, height] = [at * 16 - 6, 14 + scatter(at + 31) * 34 + Math.max(0, 46 - Math.abs(at - 17) * 9)];
    // Three places to a row and a row for each 6 units: a height of 50 gives 24 places, lit where
    // scatter exceeds 0.6. At most 45 places fit, so the 50 seeds set aside per tower do not
    // overlap.
    const windows = times(Math.floor(height / 6) * 3, (pane) =>
      scatter(at * 50 + pane) > 0.6
        ? `<rect x="${x + 2.5 + (pane % 3) * 4}" y="${153 - height + Math.floor(pane / 3) * 6}" width="1.8" height="2.4" fill="#ffe2a6" opacity=".8"/>`
        : '',
    );
    return `<rect x="${x}" y="${150 - height}" width="15" height="${height}" fill="${at % 2 ? '#0c2233' : '#123246'}"/>${windows}`;
  });
  // The side is -1 or 1 and mirrors the lanes. They lie close at the horizon and spread 44 times
  // as far at the foot, where the innermost stand at 177.2 and 282.8. Each path is drawn twice,
  // wide and faint under thin and clear, which gives a shine without a filter.
  const trails = (side: number, colors: string[]) =>
    times(9, (at) => {
      const lane = side * (at + 1.2);
      const path = `d="M${262 + lane} 150C${120 + lane * 7} 172 ${150 + lane * 16} 220 ${230 + lane * 44} 420" fill="none" stroke="${colors[at % colors.length]}"`;
      return `<path ${path} stroke-width="7" opacity=".12"/><path ${path} stroke-width="${0.7 + scatter(at + side) * 1.6}"/>`;
    });
  return picture(
    ['#04121f', '#14707d', '#0a2433', '#040b12', '#02060a'],
    '#7ff0e0',
    `${stars(40, 80)}${glow(215, 128, 190, 0.55)}${towers}<rect y="150" width="400" height="270" fill="#050e17"/>${glow(240, 154, 70, 0.5)}
${trails(-1, ['#fff4d6', '#9fe8ff', '#ffd98a'])}${trails(1, ['#ff4d4d', '#ff8a5c', '#ff2e63'])}`,
  );
}

/**
 * Drawn once, while the module loads, so the helpers above must be defined before this point. The
 * keys become the names in the cover addresses.
 */
export const COVERS = {
  chip: chip(),
  oilField: oilField(),
  centralBank: centralBank(),
  blocks: blocks(),
  highway: highway(),
};
