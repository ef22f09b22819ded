import { setTimeout as sleep } from 'node:timers/promises';

import type { Play } from '../../device/libraries';
import { cacheFile, PICKING_MS } from '../../device/samples';

const REPORT = { name: 'report', ending: 'pdf', mimeType: 'application/pdf', text: '%PDF-1.4\n%%EOF\n' };
const NOTES = { name: 'notes', ending: 'txt', mimeType: 'text/plain', text: 'Revenue rose.' };

/** The person always takes the same document. */
const play: Play = (device) => ({
  expoModules: {
    ExpoDocumentPicker: {
      async getDocumentAsync() {
        await device.activity.coveredUntil(sleep(PICKING_MS));
        const { name, ending, mimeType, text } = device.settings.picksText ? NOTES : REPORT;
        const uri = cacheFile(device, 'DocumentPicker', ending, Buffer.from(text));
        const file = { uri, name: `${name}.${ending}`, mimeType, size: text.length };
        return device.own({ canceled: false, assets: [file] });
      },
    },
  },
});

export default play;
