import { setTimeout as sleep } from 'node:timers/promises';

import type { Play } from '../../device/libraries';
import { PICKING_MS } from '../../device/samples';

const REPORT = { name: 'report', ending: 'pdf', mimeType: 'application/pdf', text: '%PDF-1.4\n%%EOF\n' };
const NOTES = { name: 'notes', ending: 'txt', mimeType: 'text/plain', text: 'Revenue rose.' };

const addressOf = ({ name }: typeof REPORT) => `content://drive/document/${name}`;

/** The person always takes the same document. It stays in its drive until it is copied. */
const play: Play = (device) => ({
  expoModules: {
    ExpoDocumentPicker: {
      async getDocumentAsync() {
        await device.activity.coveredUntil(sleep(PICKING_MS));
        const document = device.settings.picksText ? NOTES : REPORT;
        const { name, ending, mimeType, text } = document;
        const file = { uri: addressOf(document), name: `${name}.${ending}`, mimeType, size: text.length };
        return device.own({ canceled: false, assets: [file] });
      },
    },
    DocumentCopy: {
      async copy(from: string, to: string) {
        const document = [REPORT, NOTES].find((each) => addressOf(each) === from);
        if (!document) throw new Error(`There is no document ${from}`);
        device.files.set(to, Buffer.from(document.text));
      },
    },
  },
});

export default play;
