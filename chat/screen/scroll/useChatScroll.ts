import { useEffect, useLayoutEffect, useState } from 'react';
import { useStore } from 'zustand';

import { type ChatScrollControllerOptions, createChatScrollController } from './chatScrollController';

export type { ChatScrollOptions } from './chatScrollController';

/** The scroll behaviour of one conversation. The screen is drawn again only for what it publishes. */
export function useChatScroll(options: ChatScrollControllerOptions = {}) {
  const [controller] = useState(() => createChatScrollController(options));
  useLayoutEffect(() => controller.setOptions(options));
  useEffect(() => controller.dispose, [controller]);
  return { ...controller.actions, ...useStore(controller.published) };
}

export type ChatScroll = ReturnType<typeof useChatScroll>;
