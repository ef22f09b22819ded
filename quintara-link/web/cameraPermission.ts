import { getCameraPermissionsAsync, requestCameraPermissionsAsync } from 'expo-image-picker';

let prewarmed = false;

/** The hosted pages photograph documents, which a web view allows only if the app itself may. Asks once in a process. */
export async function prewarmWebViewCameraPermission(): Promise<void> {
  if (prewarmed) return;
  prewarmed = true;
  try {
    const { granted } = await getCameraPermissionsAsync();
    // After "Only this time" the library says that nobody may ask again, though Android does.
    if (!granted) await requestCameraPermissionsAsync();
  } catch {
    // The page tells the person when it gets no camera.
  }
}
