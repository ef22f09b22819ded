import { registerBrokerGuideRenderer } from '@/chat/cards/context';
import { registerDiscoveryCardRenderer } from '@/chat/cards/DiscoveryCardSlot';

import { brokerViews } from '../brokerViews';

registerDiscoveryCardRenderer((read) => <brokerViews.ServerDiscoveryItem read={read} />);
registerBrokerGuideRenderer(({ broker }) => <brokerViews.GuideCard broker={broker} />);
