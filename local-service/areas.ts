import { accounts } from './areas/accounts';
import { answerStreams } from './areas/answerStreams';
import { attachments } from './areas/attachments';
import { backTests } from './areas/backTests';
import { brokerAccounts } from './areas/brokerAccounts';
import { brokerLinks } from './areas/brokerLinks';
import { brokerReadings } from './areas/brokerReadings';
import { cardData } from './areas/cardData';
import { chartReports } from './areas/chartReports';
import { chats } from './areas/chats';
import { collector } from './areas/collector';
import { controls } from './areas/controls';
import { dailyCards } from './areas/dailyCards';
import { home } from './areas/home';
import { hotCards } from './areas/hotCards';
import { images } from './areas/images';
import { notifications } from './areas/notifications';
import { profile } from './areas/profile';
import { pushTokens } from './areas/pushTokens';
import { questions } from './areas/questions';
import { quintaraLink } from './areas/quintaraLink';
import { quintaraPages } from './areas/quintaraPages';
import { search } from './areas/search';
import { settings } from './areas/settings';
import { storage } from './areas/storage';
import { voice } from './areas/voice';
import { waitlist } from './areas/waitlist';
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
