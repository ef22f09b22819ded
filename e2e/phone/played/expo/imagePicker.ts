import { setTimeout as sleep } from 'node:timers/promises';

import { GRANTED } from '../../device/expoObjects';
import type { Play } from '../../device/libraries';
import { cacheFile, PICKING_MS, PICTURE, PICTURE_SIZE } from '../../device/samples';

/** The person always takes the same picture. */
const play: Play = (device) => {
  const granted = async () => device.own(GRANTED);
  function takePicture() {
    const uri = cacheFile(device, 'ImagePicker', 'png', PICTURE);
    const file = { uri, fileName: 'picture.png', mimeType: 'image/png', fileSize: PICTURE.length };
    return device.own({ canceled: false, assets: [{ ...file, ...PICTURE_SIZE, type: 'image' }] });
  }
  async function pick() {
    await device.activity.coveredUntil(sleep(PICKING_MS));
    return takePicture();
  }
  // The library forgets the pick with the process. The camera's file stays.
  if (device.settings.hasLostPicture) cacheFile(device, 'ImagePicker', 'jpeg', PICTURE);
  return {
    expoModules: {
      ExponentImagePicker: {
        getCameraPermissionsAsync: device.permissions.camera.read,
        requestCameraPermissionsAsync: device.permissions.camera.ask,
        getMediaLibraryPermissionsAsync: granted,
        requestMediaLibraryPermissionsAsync: granted,
        launchCameraAsync: pick,
        launchImageLibraryAsync: pick,
        getPendingResultAsync: async () => null,
      },
    },
  };
};

export default play;
