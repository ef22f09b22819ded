// What is drawn only now and then. Take it from `brokerViews`, which keeps it out of the app's start.
export { BriefBody } from './brief/BriefBody';
export { BriefSwitcher } from './brief/BriefSwitcher';
export { BrokerSurfaces } from './BrokerSurfaces';
export { DiscoveryItemView, ServerDiscoveryItem } from './chat/discoveryViews';
export { GuideCard } from './chat/GuideCard';
export { AccountDetailScreen } from './settings/AccountDetailScreen';
export { MyAccountsScreen } from './settings/MyAccountsScreen';
export { QuintaraAccountEntry } from '@/quintara-link/entry/QuintaraAccountEntry';
