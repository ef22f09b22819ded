import { useState } from 'react';

import { useChatMsgStore } from '@/chat/engine/chatStores';
import { useIsScreenFocused } from '@/shell/ui-kit/useIsScreenFocused';

/** Grows when this screen is to load its chat again. A covered screen learns of it when it has the focus back. */
export function useHistoryLoadNonce(): number {
  const asked = useChatMsgStore((state) => state.historyLoadNonce);
  const [taken, setTaken] = useState(asked);
  const isFocused = useIsScreenFocused();
  if (isFocused && taken !== asked) setTaken(asked);
  return isFocused ? asked : taken;
}
