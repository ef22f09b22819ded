import type { ServiceParts } from '../serviceParts';

/** Strokes on a field of 24 × 24. */
const SIGNS: Record<string, string> = {
  velta: 'M6 7l6 11 6-11',
  quintara: 'M12 5a7 7 0 1 0 0 14a7 7 0 1 0 0-14M14 15l4 4',
  snapshot: 'M5 17l4-5 4 3 6-8M15 7h4v4',
  portfolio: 'M12 5v7l6 3M12 5a7 7 0 1 0 0 14a7 7 0 1 0 0-14',
  earnings: 'M6 18v-5M12 18V6M18 18v-9',
  compare: 'M8 6v12M5 9l3-3 3 3M16 18V6M13 15l3 3 3-3',
  learn: 'M12 8c-2-2-5-2-7-1v10c2-1 5-1 7 1c2-2 5-2 7-1V7c-2-1-5-1-7 1v10',
};

function picture(name: string) {
  const hue = [...name].reduce((sum, letter) => sum * 31 + letter.charCodeAt(0), 7) % 360;
  const sign = SIGNS[name] ?? SIGNS.snapshot;
  return `<svg xmlns="http://www.w3.org/2000/svg" width="240" height="240" viewBox="0 0 24 24">
<defs><linearGradient id="g" x2="1" y2="1"><stop stop-color="hsl(${hue} 70% 62%)"/><stop offset="1" stop-color="hsl(${hue + 40} 65% 42%)"/></linearGradient></defs>
<rect width="24" height="24" fill="url(#g)"/>
<path d="${sign}" fill="none" stroke="#fff" stroke-width="1.6" stroke-linecap="round" stroke-linejoin="round"/>
</svg>`;
}

/** Logos and icons, drawn on demand; browsers go by the type and not by the name's ending. */
export function images({ routes }: ServiceParts) {
  const drawn = (name: string) => ({ headers: { 'content-type': 'image/svg+xml' }, body: picture(name) });
  routes.open('GET /images/:file', ({ params }) => drawn((params.file ?? '').replace(/\.\w+$/, '')));
  // Browsers ask for it by themselves.
  routes.open('GET /favicon.ico', () => drawn('velta'));
}
