/*
 * Covers loyalty, rewards, portal page content and the recording of advertisement clicks. Most
 * classes lean on GatewayApi, while AnalyticApi is handed its base address and request function
 * directly. Loyalty and click recording replace a failure with a fixed value; rewards and portal
 * calls return the inherited get unwrapped.
 */
import type { ApiRequest } from '@/service/requestTypes';

import { type Cursor, dataOr, GatewayApi, guarded, type Id, type Value } from './GatewayApi';

interface LoyaltiesQuery {
  userId: Id;
  blockIds?: readonly Id[];
  cursor?: Cursor;
  limit?: number;
}

/** A failure gives an empty result. */
export class LoyaltyApi extends GatewayApi {
  getUserLoyalty(userId: Id) {
    return dataOr(null, 'Failed to get loyalty:', () => this.get(`/promotion/api/users/${userId}/loyalty`));
  }

  getUserLoyalties({ userId, blockIds = [], cursor, limit = 1000 }: LoyaltiesQuery) {
    // An empty cursor is sent too.
    const query = `limit=${limit}${cursor === undefined || cursor === null ? '' : `&cursor=${cursor}`}`;
    return dataOr([], 'Failed to get loyalties:', () =>
      this.post(`/promotion/api/users/${userId}/loyalties?${query}`, blockIds),
    );
  }
}

export class RewardApi extends GatewayApi {
  getFrozenRewards(symbol: string) {
    // Full encoding keeps an ampersand or equals sign in the symbol from being read as part of the
    // query.
    return this.get(`/promotion/api/reward/frozen?symbol=${encodeURIComponent(symbol)}`);
  }
}

/** The modules, tags and symbol lists of the portal's pages. */
export class PortalApi extends GatewayApi {
  getPageSymbols(tagId: Id, limit = 20) {
    return this.get(`/portal/api/page/symbols?tagId=${tagId}&limit=${limit}`);
  }

  getPageModules(location: Value) {
    return this.get(`/portal/api/page/modules?location=${location}`);
  }

  getAppTags(tagType: Value) {
    return this.get(`/api/page/tags?tagType=${tagType}&location=home`);
  }

  /**
   * The same request as getPageSymbols, with a default limit of 30 instead of 20.
   */
  getAppTagSymbols(tagId: Id, limit = 30) {
    return this.getPageSymbols(tagId, limit);
  }
}

export class AnalyticApi {
  constructor(
    readonly baseUrl: string,
    readonly request: ApiRequest,
  ) {}

  /** Records the click id of the advertisement that brought a visitor. Null: nothing was recorded. */
  async saveAds({ clientId, gclid }: { clientId?: string | null; gclid?: string | null }) {
    const data = { adId: gclid || '', clientId: clientId?.trim() };
    // Tested after trimming, so an id made of blanks also ends here and no request is sent.
    if (!data.clientId) return null;
    const save = () => this.request({ method: 'POST', url: `${this.baseUrl}/analytic/api/ads`, data });
    // Success gives undefined and failure null, so a caller must compare strictly with null to
    // tell them apart.
    return guarded('Failed to save ads:', save, () => undefined, null);
  }
}
