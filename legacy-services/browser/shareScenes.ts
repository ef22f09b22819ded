/** Where in the maker's apps a share began. */
export enum ShareScene {
  homeAssetsShare = 1,
  ferrixHomePageDynamic = 2,
  ferrixCopyTradingDynamic = 3,
  ferrixAssets = 4,
  ferrixDetail = 5,
  ferrixOrderDetail = 6,
  closePositionOrderSuccess = 7,
  closePositionOrderList = 8,
  closePositionOrderDetail = 9,
  positionShareOptionDetail = 10,
  positionShareStockDetail = 11,
  positionShareAssets = 12,
  profitShareSupportShareGuide = 13,
  profitShareAssets = 14,
  profitShareTodayProfit = 15,
  tradeShareCopyTradingDynamic = 16,
  tradeShareHomepageDynamic = 17,
  tradeStravLists = 18,
  tradeStravDetailRightTop = 19,
  tradeStravDetailShareBtn = 20,
  quoteShareStockDetail = 21,
  quoteShareOptionDetail = 22,
  userShareHomePageQrcode = 23,
  userShareHomePageShareBtn = 24,
  userShareContinuouslyOnBoard = 25,
  userShareCopyTradingPlShare = 26,
  watchListDetailShare = 27,
  stravListsPageShare = 28,
  copyTradingRankListsShare = 29,
  voskBotChatItemShare = 30,
  earnCalendarShare = 31,
  screenShotShare = 32,
}

/** The channel that a share went through. The names travel in download links, spelt as they are here. */
export enum ShareScenePlatform {
  qrcode = 1,
  copy_link = 2,
  facebook_group = 3,
  facebook_new_feed = 4,
  messenger = 5,
  instagram = 6,
  line = 7,
  more = 8,
  snapchat = 9,
  telegram = 10,
  twitter_direct_meessage = 11,
  tweet = 12,
  wechat_friends = 13,
  wechat = 14,
  whatsApp = 15,
  xiaohongshu = 16,
  click_share_img_link = 17,
  im = 18,
}

type Code = string | number | null;

export const getShareSceneKey = (value: unknown): string => ShareScene[Number(value)] ?? 'Unknown';
export const getShareScenePlatformKey = (value: unknown): string => ShareScenePlatform[Number(value)] ?? 'Unknown';

/** What a download link says of a shared address, whose query names the campaign `c`, scene `e` and platform `p`. */
export const getOneLinkParams = ({ c, e, p, campaignId }: Partial<Record<'c' | 'e' | 'p' | 'campaignId', Code>>) => ({
  campaign: String(c || ''),
  mediaSource: e ? getShareSceneKey(e) : '',
  channel: p ? getShareScenePlatformKey(p) : '',
  campaignId: String(campaignId || ''),
});
