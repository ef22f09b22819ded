import { getVeltaWebsiteBaseUrl } from '@/service/websiteUrls';

import { SKILL_CTAS } from './queryTurns';

/** The key of a page, such as "app_home". */
export type PageId = string;
export type PagePlatform = 'app' | 'web';
export type PageType =
  'home' | 'feature' | 'conversion' | 'detail' | 'list' | 'tool' | 'drawer' | 'modal' | 'onboarding' | 'content';

/** One page of the dictionary. "{slug}" stands for one path segment, also in the id and the address. */
export interface PageDef {
  page_id: PageId;
  page_type: PageType;
  /** A page without a route is reported by its id alone. */
  route?: string | readonly string[];
  canonical_url?: string;
  /** Buttons and links that may be reported on the page. */
  ctas: readonly string[];
}

export interface ResolvedPage {
  page_id: PageId;
  page_type: PageType;
  page_path: string;
  canonical_url?: string;
}

/** What a screen reports when a button is pressed. */
export interface CtaDescriptor {
  btn_name: string;
  page_id?: PageId;
  placement?: string;
  target?: string;
}

export const WEB_LOCALES = ['en', 'es', 'zh-Hans', 'zh-Hant', 'ko'] as const;

const SLUG = '{slug}';

const SITE = getVeltaWebsiteBaseUrl();

const BROKER_CTAS = ['btn_broker_bind', 'btn_brief_account', 'btn_diag_why', 'btn_broker_reauth', 'btn_promo_go'];
const WEB_NAV_CTAS = ['btn_nav_markets', 'btn_nav_stocks', 'btn_nav_joinus'];
const WEB_CHAT_CTAS = [
  'btn_send',
  'btn_new_chat',
  'btn_search_chats',
  'btn_login_signup',
  'btn_download_app',
  'btn_back_home',
  'btn_velta_pro_toggle',
  'btn_logout',
  ...BROKER_CTAS,
  'btn_brief_ask_why',
  'btn_brief_action',
];

export const APP_PAGES: readonly PageDef[] = [
  { page_id: 'app_onboarding', page_type: 'onboarding', route: '/(auth)', ctas: ['btn_get_started'] },
  {
    page_id: 'app_login',
    page_type: 'conversion',
    route: '/(auth)/account',
    ctas: ['btn_login_continue', 'btn_login_google', 'btn_login_apple', 'btn_login_tab_switch'],
  },
  {
    page_id: 'app_home',
    page_type: 'home',
    route: '/(tabs)/home',
    ctas: [
      'btn_send',
      ...Object.values(SKILL_CTAS),
      'btn_hot_agree',
      'btn_hot_disagree',
      'btn_hot_ask_velta',
      'btn_brief_ask_why',
      'btn_brief_action',
      'btn_velta_pro_toggle',
      'btn_voice',
      'btn_attach',
      ...BROKER_CTAS,
    ],
  },
  {
    page_id: 'app_chat_history',
    page_type: 'drawer',
    ctas: ['btn_history_item', 'btn_history_search', 'btn_account_entry'],
  },
  {
    page_id: 'app_chat_new',
    page_type: 'feature',
    route: '/(tabs)/chat',
    ctas: ['btn_send', ...Object.values(SKILL_CTAS), 'btn_back_home', 'btn_velta_pro_toggle'],
  },
  {
    page_id: 'app_chat_detail',
    page_type: 'feature',
    route: '/(tabs)/chat/{slug}',
    ctas: ['btn_send', 'btn_voice', 'btn_attach', 'btn_velta_pro_toggle'],
  },
  {
    page_id: 'app_settings',
    page_type: 'feature',
    route: '/(settings)/me',
    ctas: ['btn_language', 'btn_privacy', 'btn_about', 'btn_logout', 'btn_account_entry'],
  },
  {
    page_id: 'app_account',
    page_type: 'feature',
    route: '/(settings)/account',
    ctas: ['btn_bind_quintara', 'btn_edit_nickname', 'btn_change_avatar', 'btn_delete_account'],
  },
  { page_id: 'app_login_code', page_type: 'conversion', route: '/(auth)/code', ctas: [] },
  { page_id: 'app_favorites', page_type: 'list', route: '/favorites', ctas: [] },
  { page_id: 'app_history_search', page_type: 'tool', route: '/history-search', ctas: [] },
];

const BROKER_PAGES: readonly PageDef[] = [
  {
    page_id: 'broker_bind_panel',
    page_type: 'modal',
    ctas: ['btn_broker_bind', 'btn_broker_revoke', 'btn_broker_reauth', 'btn_account_pick'],
  },
  {
    page_id: 'my_accounts',
    page_type: 'list',
    ctas: ['btn_accounts_refresh', 'btn_account_detail', 'btn_broker_bind', 'btn_broker_reauth'],
  },
  { page_id: 'account_detail', page_type: 'detail', ctas: ['btn_broker_reauth', 'btn_broker_disconnect'] },
];

/** A page with a public address, which is its route on the website. */
const publicPage = (page_id: PageId, page_type: PageType, route: string, ctas: readonly string[]): PageDef => ({
  page_id,
  page_type,
  route,
  canonical_url: route === '/' ? SITE : SITE + route,
  ctas,
});

export const WEB_PAGES: readonly PageDef[] = [
  { page_id: 'web_onboarding', page_type: 'onboarding', ctas: [] },
  publicPage('web_home', 'home', '/', ['btn_signup', 'btn_login', 'btn_download', 'btn_chat', ...WEB_NAV_CTAS]),
  publicPage('web_stocks_list', 'list', '/stocks', [
    'btn_stock_card',
    ...WEB_NAV_CTAS,
    'btn_logout',
    'btn_signup',
    'btn_login',
    'btn_download',
  ]),
  publicPage('web_stock_detail_{slug}', 'detail', '/stocks/{slug}', [
    'btn_should_i_buy',
    'btn_signup',
    'btn_login',
    'btn_related_headline',
    'btn_related_stock_analysis',
    'btn_download',
    ...WEB_NAV_CTAS,
    'btn_logout',
  ]),
  publicPage('web_markets_list', 'list', '/markets', [
    'btn_market_card',
    ...WEB_NAV_CTAS,
    'btn_logout',
    'btn_signup',
    'btn_login',
    'btn_download',
  ]),
  publicPage('web_markets_article_{slug}', 'detail', '/markets/{slug}', [
    'btn_signup',
    'btn_download',
    'btn_login',
    'btn_related_stock',
    ...WEB_NAV_CTAS,
    'btn_logout',
  ]),
  publicPage('web_earnings_catalyst', 'tool', '/earnings-catalyst', [
    'btn_date_tab',
    'btn_date_prev',
    'btn_date_next',
    'btn_signup',
    'btn_login',
    'btn_download',
    ...WEB_NAV_CTAS,
    'btn_logout',
  ]),
  publicPage('web_download', 'conversion', '/download', ['btn_download_app']),
  publicPage('web_join_us', 'content', '/join-us', ['btn_submit_resume', ...WEB_NAV_CTAS]),
  { page_id: 'web_chat_home', page_type: 'feature', route: '/explore/chat', ctas: WEB_CHAT_CTAS },
  { page_id: 'web_chat_detail', page_type: 'feature', route: '/explore/chat/{slug}', ctas: WEB_CHAT_CTAS },
  {
    page_id: 'web_predict_watchlist',
    page_type: 'list',
    route: '/explore/predict/watchlist',
    ctas: [
      'btn_send',
      'btn_new_chat',
      'btn_search_chats',
      'btn_login_signup',
      'btn_download_app',
      'btn_back_home',
      'btn_logout',
    ],
  },
  {
    page_id: 'web_predict',
    page_type: 'feature',
    route: ['/explore/predict', '/explore/predict/{slug}'],
    ctas: [
      'btn_send',
      'btn_notification',
      'btn_favorites',
      'btn_new_chat',
      'btn_search_chats',
      'btn_login_signup',
      'btn_download_app',
      'btn_back_home',
      'btn_logout',
    ],
  },
];

/** The first row whose route matches a path wins, so the order of the rows decides. */
export const PAGE_DICT: Readonly<Record<PagePlatform, readonly PageDef[]>> = {
  app: [...APP_PAGES, ...BROKER_PAGES],
  web: [...WEB_PAGES, ...BROKER_PAGES],
};

const ALL_PAGES = [...APP_PAGES, ...WEB_PAGES, ...BROKER_PAGES];

const segmentsOf = (path: string) => path.split('/').filter(Boolean);

const normalizePath = (path: string) => path.replace(/[#?].*$/s, '').replace(/\/+$/, '') || '/';

/** The path of a website page without the locale that may begin it. */
export function stripLocalePrefix(path: string): string {
  const normalized = normalizePath(path);
  const [first, ...rest] = segmentsOf(normalized);
  return WEB_LOCALES.some((locale) => locale === first) ? `/${rest.join('/')}` : normalized;
}

function matchRoute(pattern: string, path: string): { slug?: string } | undefined {
  const expected = segmentsOf(pattern);
  const actual = segmentsOf(path);
  if (expected.length !== actual.length) return undefined;
  if (!expected.every((segment, index) => segment === SLUG || segment === actual[index])) return undefined;
  return { slug: actual[expected.indexOf(SLUG)] };
}

export function resolvePageId(platform: PagePlatform, path: string): ResolvedPage | undefined {
  const page_path = platform === 'web' ? stripLocalePrefix(path) : normalizePath(path);
  for (const page of PAGE_DICT[platform]) {
    for (const pattern of page.route === undefined ? [] : [page.route].flat()) {
      const match = matchRoute(pattern, page_path);
      if (!match) continue;
      const withSlug = (text: string) => (match.slug ? text.replace(SLUG, () => match.slug!.toLowerCase()) : text);
      return {
        page_id: withSlug(page.page_id),
        page_type: page.page_type,
        page_path,
        ...(page.canonical_url ? { canonical_url: withSlug(page.canonical_url) } : {}),
      };
    }
  }
  return undefined;
}

export function findPageDef(pageId: PageId): PageDef | undefined {
  const named = ALL_PAGES.find((page) => page.page_id === pageId);
  if (named) return named;
  return ALL_PAGES.find(({ page_id }) => {
    const slugAt = page_id.indexOf(SLUG);
    return slugAt >= 0 && pageId.length > slugAt && pageId.startsWith(page_id.slice(0, slugAt));
  });
}

export const isRegisteredCta = (pageId: PageId | null | undefined, btnName: string): boolean =>
  Boolean(pageId && findPageDef(pageId)?.ctas.includes(btnName));
