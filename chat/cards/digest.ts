import { md5 } from '@noble/hashes/legacy.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';

/** A short name for a long text, the same on every device. It guards nothing. */
export const digest = (text: string) => bytesToHex(md5(utf8ToBytes(text)));
