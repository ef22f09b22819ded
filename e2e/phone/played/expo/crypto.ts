import { randomFillSync, randomUUID } from 'node:crypto';

import { emptyClass } from '../../device/expoObjects';
import type { Play } from '../../device/libraries';

const play: Play = () => ({
  expoModules: {
    ExpoCrypto: { getRandomValues: randomFillSync, randomUUID: () => randomUUID() },
    ExpoCryptoAES: { EncryptionKey: emptyClass(), SealedData: emptyClass() },
  },
});

export default play;
