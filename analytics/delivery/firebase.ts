// The app-analytics kit is not connected yet.

export const logFirebaseScreenView: (screenName: string, screenClass?: string) => Promise<void> = async () => {};
