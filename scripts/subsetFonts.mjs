// Cuts the two Chinese faces down to Latin and the common characters; a rare one falls back to the system's face.
// Run it again after an update of the font packages: node scripts/subsetFonts.mjs
import { copyFileSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';

import subsetFont from 'subset-font';

const TARGET = 'src/assets/fonts';

const range = (first, last) => Array.from({ length: last - first + 1 }, (_, index) => first + index);

/** Every character that an encoding of two bytes has between two of its codes. */
function charactersOf(encoding, first, last, lowestSecondByte) {
  const decoder = new TextDecoder(encoding);
  return range(first, last)
    .filter((code) => (code & 0xff) >= lowestSecondByte)
    .map((code) => decoder.decode(Uint8Array.of(code >> 8, code & 0xff)))
    .join('');
}

/** What the licence wants to travel with the font: its notice and its address. */
const LICENCE_NAMES = [13, 14];

const LATIN = String.fromCodePoint(...range(0x20, 0x17f), ...range(0x2010, 0x203a), 0x20ac, 0x2212);

const FACES = [
  // GB 2312, whole.
  { from: 'noto-serif-sc', name: 'NotoSerifSC_300Light', characters: charactersOf('gbk', 0xa1a1, 0xf7fe, 0xa1) },
  // The signs and the first level of Big5.
  { from: 'noto-serif-tc', name: 'NotoSerifTC_300Light', characters: charactersOf('big5', 0xa140, 0xc67e, 0x40) },
];

mkdirSync(TARGET, { recursive: true });
for (const { from, name, characters } of FACES) {
  const source = `node_modules/@expo-google-fonts/${from}`;
  const whole = readFileSync(`${source}/300Light/${name}.ttf`);
  const subset = await subsetFont(whole, LATIN + characters, {
    targetFormat: 'sfnt',
    preserveNameIds: LICENCE_NAMES,
  });
  writeFileSync(`${TARGET}/${name}.ttf`, subset);
  copyFileSync(`${source}/LICENSE_FONT`, `${TARGET}/${name}.LICENSE.txt`);
  console.log(`${name}: ${(whole.length / 1e6).toFixed(1)} MB to ${(subset.length / 1e6).toFixed(1)} MB`);
}
