import { type ComponentType, type ReactNode, useEffect, useState } from 'react';
import { View } from 'react-native';

import { Spinner } from './atoms/Spinner';
import type { BrokerViews } from './brokerViews';

const RETRY_MS = 3000;

let loaded: BrokerViews | undefined;

async function loadViews() {
  loaded = await import('./views');
  return loaded;
}

/** The first view fetches the code of all, and tries again for as long as it is wanted. */
function fetchedView<Name extends keyof BrokerViews>(name: Name, meanwhile: ReactNode = null) {
  return function FetchedView(props: object) {
    const [views, setViews] = useState(() => loaded);
    const [failures, setFailures] = useState(0);
    useEffect(() => {
      if (views) return undefined;
      const load = () => loadViews().then(setViews, () => setFailures(failures + 1));
      const timer = setTimeout(load, failures > 0 ? RETRY_MS : 0);
      return () => clearTimeout(timer);
    }, [views, failures]);

    if (!views) return meanwhile;
    const Fetched = views[name] as ComponentType<object>;
    return <Fetched {...props} />;
  } as unknown as BrokerViews[Name];
}

const barePage = <View className="flex-1 bg-page" />;

export const brokerViews: BrokerViews = {
  AccountDetailScreen: fetchedView('AccountDetailScreen', barePage),
  BriefBody: fetchedView('BriefBody', <Spinner />),
  BriefSwitcher: fetchedView('BriefSwitcher'),
  BrokerSurfaces: fetchedView('BrokerSurfaces'),
  DiscoveryItemView: fetchedView('DiscoveryItemView'),
  GuideCard: fetchedView('GuideCard'),
  MyAccountsScreen: fetchedView('MyAccountsScreen', barePage),
  QuintaraAccountEntry: fetchedView('QuintaraAccountEntry'),
  ServerDiscoveryItem: fetchedView('ServerDiscoveryItem'),
};
