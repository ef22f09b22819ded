import type { ServiceParts } from '../serviceParts';

/** Takes analytics batches and crash reports; tests read them from the recorded calls. */
export function collector({ routes }: ServiceParts) {
  routes.open('POST /sa', () => ({ body: '' }));
  routes.open('POST /api/1/envelope/', () => ({ body: {} }));
}
