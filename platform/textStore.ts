/** Texts by name, read and written at once. Neither call fails. */
export interface TextStoreFacility {
  getItem(name: string): string | null;
  setItem(name: string, text: string): void;
}

const texts = new Map<string, string>();

/** The phone has no storage that answers at once: the texts last as long as the process. */
export const textStore: TextStoreFacility = {
  getItem: (name) => texts.get(name) ?? null,
  setItem: (name, text) => void texts.set(name, text),
};
