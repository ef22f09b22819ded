import { create } from 'zustand';

/** Runs from the press until the brokerage's page has closed; one at a time. */
export const useLinkSession = create<{ isRunning: boolean }>()(() => ({ isRunning: false }));
