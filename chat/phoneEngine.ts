/** For benchmarks: whether they run in the phone's engine. */
export const isHermes = 'HermesInternal' in globalThis;

/** The desktop build of that engine is older than the one on the phone. */
export function addMissingMethods() {
  const missing = {
    at(this: unknown[], index: number) {
      return this[index < 0 ? this.length + index : index];
    },
    findLast(this: unknown[], isWanted: (value: unknown) => boolean) {
      return this.slice().reverse().find(isWanted);
    },
    findLastIndex(this: unknown[], isWanted: (value: unknown) => boolean) {
      return this.map(isWanted).lastIndexOf(true);
    },
  };
  const prototype: object = Object.getPrototypeOf([]);
  for (const [name, value] of Object.entries(missing)) {
    if (!(name in prototype)) Object.defineProperty(prototype, name, { value });
  }
}
