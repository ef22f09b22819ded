import { create } from 'zustand';

import { useAuthStore } from '@/session/authStore';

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

// An upload that goes on for the person before is not the next one's.
useAuthStore.subscribe(({ userId }, { userId: before }) => {
  if (userId !== before) useAvatarCropStore.getState().setCroppedUri(null);
});
