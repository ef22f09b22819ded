import { ImageManipulator, type ImageManipulatorContext, type ImageRef, SaveFormat } from 'expo-image-manipulator';

import { keepCopies } from './deviceCopies';
import { watchPerson } from './drafts';

const JPEG_QUALITY = 0.92;

/** Gives the address of the new file; nothing when the person has left meanwhile. */
export async function saveAsJpeg(uri: string, change?: (context: ImageManipulatorContext) => void) {
  const isStillHere = watchPerson();
  const context = ImageManipulator.manipulate(uri);
  let picture: ImageRef | undefined;
  try {
    change?.(context);
    picture = await context.renderAsync();
    const file = await picture.saveAsync({ format: SaveFormat.JPEG, compress: JPEG_QUALITY });
    return (await keepCopies([file], isStillHere))[0]?.uri;
  } finally {
    // Both are held until here: a garbage collection ends the work of a context that nobody holds.
    picture?.release();
    context.release();
  }
}
