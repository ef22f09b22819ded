/** Follows the notices of Pro chats while somebody is signed in. There is no stream of them yet. */
export function useProNotificationEvents() {}
