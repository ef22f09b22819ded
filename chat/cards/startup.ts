import { BotApi } from '@/service/api/BotApi';
import { VeltaCardApi } from '@/service/api/VeltaCardApi';
import { getAppEnv } from '@/service/appEnv';
import { createApiRequest } from '@/service/request';

import { initCardApi } from './cardApi';
import { setChartReportLoader } from './chart/reports';

// Cards tell of their failures themselves, and repeat what has failed.
const cardClient = new VeltaCardApi(getAppEnv(), createApiRequest({ skipErrorToast: true }));
// A chart card tells of its failures itself, and 404 and 503 only mean that a report is not ready yet.
const chartClient = new BotApi(
  getAppEnv(),
  createApiRequest({ skipErrorToast: true, expectedErrorCodes: [404, 503] }),
  'velta',
);

let isInitialized = false;

/** Gives the answer cards their data services, once. */
export function ensureCardApisInitialized() {
  if (isInitialized) return;
  isInitialized = true;
  initCardApi(cardClient);
  setChartReportLoader((reportId, chatId) => chartClient.getChartReport(reportId, chatId));
}
