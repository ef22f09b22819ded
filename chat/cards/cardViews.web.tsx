import { type ComponentType, useEffect, useState } from 'react';
import { View } from 'react-native';

import type { CardViews } from './cardViews';

let loaded: CardViews | undefined;

/**
 * The first card fetches the code of all. Every later one is drawn at once, which `lazy` would not do. What stands in
 * for a card with which a chat often ends is as high as the card, or the chat would open above its end.
 */
function fetchedView<Name extends keyof CardViews>(name: Name, height = 96) {
  return function FetchedCard(props: object) {
    const [{ views, error }, setOutcome] = useState<{ views?: CardViews; error?: unknown }>(() => ({ views: loaded }));
    useEffect(() => {
      if (!views) loadViews().then(setOutcome);
    }, [views]);

    // The boundary around each card shows the notice.
    if (error) throw error;
    if (!views) return <View aria-busy style={{ height }} />;
    const Card = views[name] as ComponentType<object>;
    return <Card {...props} />;
  } as unknown as CardViews[Name];
}

async function loadViews() {
  try {
    loaded = await import('./views');
    return { views: loaded };
  } catch (error) {
    return { error };
  }
}

export const cardViews: CardViews = {
  NativeAiPortfolioCard: fetchedView('NativeAiPortfolioCard'),
  NativeChartCard: fetchedView('NativeChartCard'),
  NativeOrderDetailCard: fetchedView('NativeOrderDetailCard', 322),
  NativePlaceOrderCard: fetchedView('NativePlaceOrderCard', 356),
  NativeSymbolCard: fetchedView('NativeSymbolCard'),
  NativeVoskstarCard: fetchedView('NativeVoskstarCard'),
};
