let activeKey: string | undefined;

/** The chat on screen, as the brokers know it. It stays when the screen is left. */
export const activeBrokerChatKey = () => activeKey;
export const setActiveBrokerChatKey = (chatKey?: string) => void (activeKey = chatKey);
