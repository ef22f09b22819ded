import { Text } from 'react-native';

import { useNativeCardContext } from '../context';

/** Below an answer with several order cards, none of which can be confirmed by a button of its own. */
export const SeveralOrdersNotice = () => (
  <Text role="note" className="mb-4 text-[14px] leading-[20px] text-ink-soft">
    {useNativeCardContext().t('card.order.several')}
  </Text>
);
