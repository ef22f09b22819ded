import { accounts } from './areas/accounts';
import { answerStreams } from './areas/answerStreams';
import { backTests } from './areas/backTests';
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
import { search } from './areas/search';
import { settings } from './areas/settings';
import { storage } from './areas/storage';
import { voice } from './areas/voice';
import { webPages } from './areas/webPages';
import type { ServiceParts } from './serviceParts';

/** Each area of the product's service registers its endpoints; a new one needs a line here and nothing else. */
export const areas: ((parts: ServiceParts) => void)[] = [
  controls,
  accounts,
  profile,
  settings,
  questions,
  pushTokens,
  chats,
  answerStreams,
  notifications,
  cardData,
  chartReports,
  backTests,
  search,
  home,
  hotCards,
  dailyCards,
  images,
  storage,
  voice,
  webPages,
  collector,
];
