import { accounts } from './areas/accounts';
import { brokerAccounts } from './areas/brokers/brokerAccounts';
import { brokerLinks } from './areas/brokers/brokerLinks';
import { brokerReadings } from './areas/brokers/brokerReadings';
import { quintaraLink } from './areas/brokers/quintaraLink';
import { quintaraPages } from './areas/brokers/quintaraPages';
import { backTests } from './areas/cards/backTests';
import { cardData } from './areas/cards/cardData';
import { chartReports } from './areas/cards/chartReports';
import { orders } from './areas/cards/orders';
import { answerStreams } from './areas/chat/answerStreams';
import { attachments } from './areas/chat/attachments';
import { chats } from './areas/chat/chats';
import { search } from './areas/chat/search';
import { voice } from './areas/chat/voice';
import { collector } from './areas/collector';
import { controls } from './areas/controls';
import { dailyCards } from './areas/home/dailyCards';
import { home } from './areas/home/home';
import { hotCards } from './areas/home/hotCards';
import { waitlist } from './areas/home/waitlist';
import { images } from './areas/images';
import { notifications } from './areas/notifications';
import { profile } from './areas/profile';
import { pushTokens } from './areas/pushTokens';
import { questions } from './areas/questions';
import { settings } from './areas/settings';
import { storage } from './areas/storage';
import { webPages } from './areas/webPages';
import type { ServiceParts } from './serviceParts';

/** Each area of the product's service registers its endpoints; a new one needs a line here and nothing else. */
export const areas: ((parts: ServiceParts) => void)[] = [
  controls,
  accounts,
  profile,
  settings,
  questions,
  waitlist,
  pushTokens,
  chats,
  answerStreams,
  notifications,
  cardData,
  orders,
  chartReports,
  backTests,
  quintaraLink,
  quintaraPages,
  search,
  home,
  hotCards,
  dailyCards,
  brokerAccounts,
  brokerLinks,
  brokerReadings,
  images,
  storage,
  attachments,
  voice,
  webPages,
  collector,
];
