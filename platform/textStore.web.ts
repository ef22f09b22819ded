import type { TextStoreFacility } from './textStore';

/** What the browser refused to keep. */
const unsaved = new Map<string, string>();

export const textStore: TextStoreFacility = {
  getItem(name) {
    try {
      return unsaved.get(name) ?? window.localStorage.getItem(name);
    } catch {
      return null;
    }
  },
  setItem(name, text) {
    try {
      window.localStorage.setItem(name, text);
      unsaved.delete(name);
    } catch {
      unsaved.set(name, text);
    }
  },
};
