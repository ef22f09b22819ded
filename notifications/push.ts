// Push messages are received here from the moment the root layout loads. The app asks for none yet.
export {};
