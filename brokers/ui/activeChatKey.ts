import { create } from 'zustand';

const useActiveChatStore = create<{ chatKey?: string }>()(() => ({}));

/** The chat on screen, as the brokers know it. It stays when the screen is left. */
export const activeBrokerChatKey = () => useActiveChatStore.getState().chatKey;
export const setActiveBrokerChatKey = (chatKey?: string) => useActiveChatStore.setState({ chatKey });

/** A chat draws its first messages before it has named itself, so a card in them has to follow the key. */
export const useActiveBrokerChatKey = () => useActiveChatStore(({ chatKey }) => chatKey);
