// The broker accounts take their storage, tracker and service here, when the root layout loads.
export {};
