import type { ImagePickerAsset } from 'expo-image-picker';

/** Android may end the app behind the camera. The library keeps what was taken for the next start, and gives it once. */
export async function takeLostPictures(): Promise<ImagePickerAsset[]> {
  const { getPendingResultAsync } = require('expo-image-picker') as typeof import('expo-image-picker');
  const result = await getPendingResultAsync();
  return (result && 'assets' in result && result.assets) || [];
}
