import { buildSetting } from '@/service/buildSettings';

/** Shown in place of a logo that fails to load; the empty text in a build that has none. */
export const LOGO_PLACEHOLDER_URL = buildSetting('logoPlaceholderUrl');

/** The page of the maker's website that presents the AI portfolios. */
export const AI_PORTFOLIO_PAGE_URL = buildSetting('aiPortfolioPageUrl');
