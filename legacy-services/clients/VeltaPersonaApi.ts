/*
 * Builds persona, article and stock requests and sends them through the injected `request`. Paths
 * are put together first, by `userPath` for the user and `inLocale` for the language, then go
 * through the private `get` for reads or `change` for writes, which add the proxy address.
 * Server-side share data is the exception and goes straight to `ssrBaseUrl`. Replies come back
 * unread, so a code other than 200 is the caller's to notice.
 */
import { pathSegment } from '@/service/api/pathSegment';
import { withQuery } from '@/service/api/queries';
import { type AppEnv, getApiUrlVelta } from '@/service/appEnv';
import { buildSetting } from '@/service/buildSettings';
import type { ApiCall, ApiRequest, HttpMethod } from '@/service/requestTypes';

import { timeAndChance } from '../timeAndChance';
import type { Id } from './GatewayApi';

type UserId = Id | null | undefined;
type Locale = string | null | undefined;

interface Page {
  locale?: Locale;
  limit?: number;
  offset?: number;
}

const PROXY_PATH = '/api/velta-persona';
/**
 * Keys must match exactly, capitals included: `zh-Hans` becomes `zh_hans`, while `zh-hans`, `ko`
 * and a missing locale fall through to `en` in `toVeltaLocale`.
 */
const PERSONA_LOCALES = new Map([
  ['zh-Hant', 'zh_hant'],
  ['zh-Hans', 'zh_hans'],
  ['es', 'es'],
]);

const toVeltaLocale = (locale?: Locale) => PERSONA_LOCALES.get(locale ?? '') ?? 'en';

/**
 * The query is spread after `locale`, so a `locale` key inside it would win over the mapped one.
 * Fields left undefined do not reach the address: locale `ko` with limit 10 gives
 * `?locale=en&limit=10`.
 */
const inLocale = (path: string, locale: Locale, query?: object) =>
  withQuery(path, { locale: toVeltaLocale(locale), ...query });

/**
 * Throws before any request is made when the id is null, undefined or blank, and names the
 * operation in the message. The number 0 passes, because only null and undefined are replaced
 * before the text is tested.
 */
function userPath(operation: string, userId: UserId) {
  const id = String(userId ?? '').trim();
  if (!id) throw new Error(`${operation}: userId is required`);
  return `/public/velta/users/${pathSegment(id)}`;
}

const shareDataPath = (articleId: Id, locale: Locale) =>
  inLocale(`/public/velta/articles/${pathSegment(articleId)}/share-data`, locale);

/** The website's persona service, reached through the website's own proxy. */
export class VeltaPersonaApi {
  static toVeltaLocale = toVeltaLocale;

  readonly ssrBaseUrl: string;
  readonly proxyBaseUrl: string;

  constructor(
    env: AppEnv,
    readonly request: ApiRequest,
    useDevProxy = false,
  ) {
    this.ssrBaseUrl = getApiUrlVelta(env);
    // The host matters only with `useDevProxy`. Without it the base is a bare path, which a
    // browser resolves against the page's own origin.
    const host = buildSetting('personaProxyUrl') || 'https://persona.test.velta.invalid';
    this.proxyBaseUrl = useDevProxy ? host + PROXY_PATH : PROXY_PATH;
  }

  getQuestionnaire(locale?: Locale) {
    return this.get(inLocale('/public/velta/questionnaire', locale));
  }

  /**
   * The method is `async` so that the throw in `userPath` reaches the caller as a rejected promise
   * and one `catch` covers both kinds of failure. The other methods that take a user id rely on
   * the same.
   */
  async upsertUserProfile(userId: UserId, data: object, locale?: Locale, idempotencyKey?: string) {
    const path = inLocale(`${userPath('upsertUserProfile', userId)}/profile`, locale);
    return this.change('POST', path, idempotencyKey, { data });
  }

  async getUserProfile(userId: UserId, locale?: Locale) {
    return this.get(inLocale(`${userPath('getUserProfile', userId)}/profile`, locale));
  }

  async getUserHook(userId: UserId, locale?: Locale) {
    return this.get(inLocale(`${userPath('getUserHook', userId)}/hook`, locale));
  }

  getFeed({ locale, limit, offset, user_id }: Page & { user_id?: Id }) {
    return this.get(inLocale('/public/velta/feed', locale, { limit, offset, user_id }));
  }

  // Articles and stocks come from the news service, which has its own words for the languages.
  async getArticleDetail(articleId: Id, locale: string) {
    return this.get(`/public/news/articles/${pathSegment(articleId)}?locale=${locale}`);
  }

  async getStockDetail(symbol: string, locale: string) {
    return this.get(`/public/stocks/${pathSegment(symbol)}?locale=${locale}`);
  }

  async addFavorite(userId: UserId, itemId: Id, idempotencyKey?: string) {
    return this.change('POST', `${userPath('addFavorite', userId)}/favorites/${pathSegment(itemId)}`, idempotencyKey);
  }

  async getFavorites(userId: UserId, { locale, limit, offset }: Page) {
    return this.get(inLocale(`${userPath('getFavorites', userId)}/favorites`, locale, { limit, offset }));
  }

  async removeFavorite(userId: UserId, itemId: Id, idempotencyKey?: string) {
    const path = `${userPath('removeFavorite', userId)}/favorites/${pathSegment(itemId)}`;
    return this.change('DELETE', path, idempotencyKey);
  }

  /** For a server that renders the page: it has no proxy in front of it. */
  async getArticleShareDataSSR(articleId: Id, locale?: Locale) {
    return this.request({ method: 'GET', url: this.ssrBaseUrl + shareDataPath(articleId, locale) });
  }

  async getArticleShareData(articleId: Id, locale?: Locale) {
    return this.get(shareDataPath(articleId, locale));
  }

  private get(path: string) {
    return this.request({ method: 'GET', url: this.proxyBaseUrl + path });
  }

  private change(method: HttpMethod, path: string, idempotencyKey?: string, extras?: Pick<ApiCall, 'data'>) {
    // `||` makes an empty key count as missing, so it is replaced too. `randomUUID` is absent
    // outside secure contexts, hence the optional calls and the fallback. Each call without a key
    // gets a new one, so a caller that repeats a change and wants it recognised as the same must
    // pass its own key.
    const key = idempotencyKey || (globalThis.crypto?.randomUUID?.() ?? timeAndChance('-'));
    return this.request({ method, url: this.proxyBaseUrl + path, ...extras, headers: { 'Idempotency-Key': key } });
  }
}
