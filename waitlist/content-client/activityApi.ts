/*
 * Turns the content service's replies about activities into typed values. Each call goes through
 * `read`, which sends the request and insists on an object in reply. `list` then brings every
 * entry into one shape with `unwrapActivity`, and `getByCode` is a list of one. `register` and
 * `getQueue` hand back the reply's `data` unchecked, so their callers must narrow it.
 */
import { pathSegment } from '@/service/api/pathSegment';
import { isRecord } from '@/service/utils/unknownValues';

import { type CmsClientOptions, type CmsRequest, createCmsRequest } from './cmsRequest';

export interface CmsActivity {
  id: number;
  documentId?: string;
  code: string;
  title: string;
  /** Empty or null when it has no end. */
  endAt: string | null;
  realCount: number;
  /** Added to the real count for display. */
  paddedCount: number;
  /**
   * The service's own figure if it sends one, even 0; otherwise `realCount` plus `paddedCount`.
   */
  displayCount: number;
  enabled: boolean;
  createdAt: string;
  updatedAt: string;
}

export interface CmsActivityListParams {
  page?: number;
  pageSize?: number;
  code?: string;
}

/** What a registration is answered with, as far as the app reads it. */
export interface CmsActivityRegistration {
  /**
   * Left `unknown` because nothing here checks it.
   */
  queueNo?: unknown;
}

const ACTIVITIES = '/api/activities';

const text = (value: unknown) => (typeof value === 'string' ? value : undefined);

/** An entry holds its fields itself or, in the older form, under `attributes`. */
export function unwrapActivity(entry: Record<string, unknown>): CmsActivity {
  // In the older form the id stays outside `attributes` and also serves as `documentId`: id 7
  // becomes '7'. A flat entry without a `documentId` keeps none.
  const nested = isRecord(entry.attributes) ? entry.attributes : undefined;
  const fields = nested ?? entry;
  // Counts may come as text: '12' becomes 12. Only a null or absent count falls back to 0, and
  // text that is no number gives NaN.
  const realCount = Number(fields.realCount ?? 0);
  const paddedCount = Number(fields.paddedCount ?? 0);
  return {
    id: Number(entry.id),
    documentId: text(entry.documentId) ?? (nested && String(entry.id)),
    code: text(fields.code) ?? '',
    title: text(fields.title) ?? '',
    endAt: text(fields.endAt) ?? null,
    realCount,
    paddedCount,
    displayCount: Number(fields.displayCount ?? realCount + paddedCount),
    enabled: Boolean(fields.enabled),
    createdAt: text(fields.createdAt) ?? '',
    updatedAt: text(fields.updatedAt) ?? '',
  };
}

export function createActivityApi(request: CmsRequest) {
  async function read(...call: Parameters<CmsRequest>) {
    const reply = await request(...call);
    // An empty body arrives as undefined and a text body as a string, so both fail here even with
    // a status of 200.
    if (!isRecord(reply)) throw new Error('@purnex/cms: the reply has no data');
    return reply;
  }

  async function list({ page = 1, pageSize = 25, code }: CmsActivityListParams = {}) {
    // The service wants the brackets of these names as they are.
    const paging = `pagination[page]=${encodeURIComponent(page)}&pagination[pageSize]=${encodeURIComponent(pageSize)}`;
    // An empty code counts as none and leaves the list unfiltered.
    const filter = code ? `&filters[code][$eq]=${encodeURIComponent(code)}` : '';
    const { data, meta } = await read(`${ACTIVITIES}?${paging}${filter}`);
    // Entries that are no objects are dropped, so a page can hold fewer than `pageSize`; `meta` is
    // passed on as it came.
    return { data: Array.isArray(data) ? data.filter(isRecord).map(unwrapActivity) : [], meta };
  }

  return {
    list,
    getByCode: async (code: string) => (await list({ code, page: 1, pageSize: 1 })).data[0] ?? null,
    async register(code: string, userId: string): Promise<unknown> {
      const body = JSON.stringify({ userId });
      // `pathSegment` keeps the code within one part of the path: 'a/b' goes out as 'a%2Fb'.
      return (await read(`${ACTIVITIES}/${pathSegment(code)}/register`, { method: 'POST', body })).data;
    },
    async getQueue(code: string, userId: string): Promise<unknown> {
      return (await read(`${ACTIVITIES}/${pathSegment(code)}/queue?userId=${encodeURIComponent(userId)}`)).data;
    },
  };
}

export type ActivityApi = ReturnType<typeof createActivityApi>;

export const createCmsClient = (options: CmsClientOptions) => ({
  activity: createActivityApi(createCmsRequest(options)),
});
