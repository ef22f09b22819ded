import { create } from 'zustand';

interface AvatarCropState {
  /** The cropped picture, from the crop screen until its upload has ended. */
  croppedUri: string | null;
  /** Kept beside the picture, so that an account screen which opens meanwhile does not upload it once more. */
  uploading: boolean;
  setCroppedUri: (uri: string | null) => void;
}

export const useAvatarCropStore = create<AvatarCropState>()((set) => ({
  croppedUri: null,
  uploading: false,
  setCroppedUri: (croppedUri) => set({ croppedUri, uploading: false }),
}));
