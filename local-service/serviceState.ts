/** Replaces the fields of one record of the start data by those that a test asked for. */
export type StartValue = <T>(field: string, value: T) => T;

type CreateData<T> = (start: StartValue) => T;

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

function replaceFields(value: unknown, wanted: unknown): unknown {
  if (!isRecord(value) || !isRecord(wanted)) return wanted;
  const merged = { ...value, ...wanted };
  return Object.fromEntries(Object.entries(merged).filter(([, field]) => field !== null));
}

/**
 * What one running service knows. Each area describes its data by a function that creates it;
 * areas that name the same function share the data, and a reset creates it anew.
 */
export function createServiceState() {
  const parts = new Map<CreateData<unknown>, unknown>();
  let replaced: Record<string, unknown> = {};
  const fields = new Set<string>();

  const start: StartValue = <T>(field: string, value: T) => {
    fields.add(field);
    return (field in replaced ? replaceFields(value, replaced[field]) : value) as T;
  };

  return {
    /** The data that `create` describes, as a function, because a reset puts another object in its place. */
    part<T>(create: CreateData<T>): () => T {
      if (!parts.has(create)) parts.set(create, create(start));
      return () => parts.get(create) as T;
    },
    /** Records are replaced field by field, null removes a field, everything else is replaced whole. */
    reset(values: Record<string, unknown> = {}) {
      const unknown = Object.keys(values).filter((field) => !fields.has(field));
      if (unknown.length)
        throw new Error(`no start data named ${unknown.join(', ')}; there is ${[...fields].join(', ')}`);
      replaced = values;
      for (const create of parts.keys()) parts.set(create, create(start));
    },
  };
}

export type ServiceState = ReturnType<typeof createServiceState>;
