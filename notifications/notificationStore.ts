import { create } from 'zustand';

export const NOTIFICATION_MAX = 3;
export const NOTIFICATION_DURATION_MS = 5000;

export interface NotificationItem {
  id: string;
  /** Without one, the card says that a chat has something new. */
  title?: string;
  body?: string;
  actionLabel?: string;
  duration: number;
  createdAt: number;
  onPress?: () => void;
}

type NotificationOptions = Partial<Omit<NotificationItem, 'createdAt' | 'duration'>> & {
  duration?: number | null;
};

interface NotificationState {
  /** Oldest first. */
  items: NotificationItem[];
  /** Takes the place of a notice with the same id. Gives the id. */
  show: (options?: NotificationOptions) => string;
  dismiss: (id: string) => void;
  clear: () => void;
}

let lastNumber = 0;

const without = (items: NotificationItem[], id: string) => items.filter((item) => item.id !== id);

export const useNotificationStore = create<NotificationState>()((set) => ({
  items: [],
  show: (options = {}) => {
    const id = options.id?.trim() || `notification-${++lastNumber}`;
    const item = { ...options, id, duration: options.duration ?? NOTIFICATION_DURATION_MS, createdAt: Date.now() };
    set(({ items }) => ({ items: [...without(items, id), item].slice(-NOTIFICATION_MAX) }));
    return id;
  },
  dismiss: (id) =>
    set((state) => (state.items.some((item) => item.id === id) ? { items: without(state.items, id) } : state)),
  clear: () => set({ items: [] }),
}));

export const chatNoticeId = (chatId: string) => `pro-chat-${chatId}`;

export const showNotification = (options?: NotificationOptions) => useNotificationStore.getState().show(options);

export const dismissNotification = (id: string) => useNotificationStore.getState().dismiss(id);
