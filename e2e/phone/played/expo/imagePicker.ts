import { GRANTED } from '../../device/expoObjects';
import type { Play } from '../../device/libraries';
import { cacheFile, PICTURE, PICTURE_SIZE } from '../../device/samples';

/** The person allows everything and always takes the same picture. */
const play: Play = (device) => {
  const granted = async () => device.own(GRANTED);
  async function pick() {
    const uri = cacheFile(device, 'ImagePicker', 'png', PICTURE);
    const file = { uri, fileName: 'picture.png', mimeType: 'image/png', fileSize: PICTURE.length };
    return device.own({ canceled: false, assets: [{ ...file, ...PICTURE_SIZE, type: 'image' }] });
  }
  return {
    expoModules: {
      ExponentImagePicker: {
        getCameraPermissionsAsync: granted,
        requestCameraPermissionsAsync: granted,
        getMediaLibraryPermissionsAsync: granted,
        requestMediaLibraryPermissionsAsync: granted,
        launchCameraAsync: pick,
        launchImageLibraryAsync: pick,
      },
    },
  };
};

export default play;
