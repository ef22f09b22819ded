/** A browser outlives its file dialogs. */
export const takeLostPictures = async () => [];
