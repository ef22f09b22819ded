/** Bounds the wait for an operation. The operation itself goes on after the limit; its outcome is then ignored. */
export function withTimeout<T>(operation: Promise<T>, ms: number, label: string): Promise<T> {
  return new Promise<T>((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error(`${label} timed out after ${ms}ms`)), ms);
    operation.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}
