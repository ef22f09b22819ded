// For code outside the cards; they import the single files.
export { openOrderDetail, shouldUseDeepLinkDownloadFlow } from './deepLinks';
export { buildOrderConfirmPrompt, buildOrderEditPrompt } from './orders/orderPrompts';
export { loadOrderDetail } from './orders/useOrderDetail';
export { ensureBackTestData, generatePortfolioStrategyId, mapBackTestPoints } from './portfolio/backTests';
export {
  notifyPlaceOrderSubmit,
  notifyPlaceOrderSuccess,
  setPlaceOrderSubmitTracker,
  setPlaceOrderSuccessTracker,
} from './tracking';
