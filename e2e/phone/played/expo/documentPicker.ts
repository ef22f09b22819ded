import type { Play } from '../../device/libraries';
import { cacheFile } from '../../device/samples';

const DOCUMENT = Buffer.from('%PDF-1.4\n%%EOF\n');

/** The person always takes the same document. */
const play: Play = (device) => ({
  expoModules: {
    ExpoDocumentPicker: {
      async getDocumentAsync() {
        const uri = cacheFile(device, 'pdf', DOCUMENT);
        const file = { uri, name: 'report.pdf', mimeType: 'application/pdf', size: DOCUMENT.length };
        return device.own({ canceled: false, assets: [file] });
      },
    },
  },
});

export default play;
