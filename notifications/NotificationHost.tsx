import { useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { NotificationCard } from './NotificationCard';
import { type NotificationItem, useNotificationStore } from './notificationStore';

const ABOVE_SCREENS = 9999;

/** Shows notices at the top of the app, above every screen. */
export function NotificationHost() {
  const items = useNotificationStore((state) => state.items);
  // The layer stays once it was needed: the last card leaves inside it.
  const [wasNeeded, setWasNeeded] = useState(false);
  if (items.length > 0 && !wasNeeded) setWasNeeded(true);
  return wasNeeded ? <NotificationStack items={items} /> : null;
}

function NotificationStack({ items }: { items: NotificationItem[] }) {
  const { top } = useSafeAreaInsets();
  return (
    <View
      pointerEvents="box-none"
      className="absolute inset-x-0 top-0 items-center px-3"
      style={{ paddingTop: Math.max(top, 12) + 8, zIndex: ABOVE_SCREENS }}
    >
      <View pointerEvents="box-none" collapsable={false} aria-live="polite" className="w-full max-w-[360px]">
        {items.map((item, index) => (
          <NotificationCard key={item.id} item={item} depth={items.length - 1 - index} overlaps={index > 0} />
        ))}
      </View>
    </View>
  );
}
