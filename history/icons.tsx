import { lineIcon } from '@/shell/ui-kit/icons';

const drawerIcon = (d: string, strokeWidth = 2.35) => lineIcon(d, { size: 15, strokeWidth });

export const DrawerHistoryPinIcon = drawerIcon('M8.5 3.5h7l-1 7.2 3 3.3v1.5h-11V14l3-3.3zM12 15.5v5.5');

export const DrawerHistoryRenameIcon = drawerIcon(
  'M16.5 3.8a2 2 0 0 1 2.9 0l.3.3a2 2 0 0 1 0 2.9L8.6 18 4.2 19.3 5.5 15zM13 21h7.5',
);

export const DrawerHistoryTrashIcon = drawerIcon(
  'M4 6.8h16M9 6.5V4.8A1.3 1.3 0 0 1 10.3 3.5h3.4A1.3 1.3 0 0 1 15 4.8v1.7M6 7l.8 12a1.6 1.6 0 0 0 1.6 1.5h7.2a1.6 1.6 0 0 0 1.6-1.5L18 7M10 11.2v5M14 11.2v5',
);

export const DrawerSettingsIcon = drawerIcon(
  'M8.9 12a3.1 3.1 0 1 0 6.2 0 3.1 3.1 0 1 0-6.2 0M19.2 14.8a1.6 1.6 0 0 0 .3 1.8l.1.1a2 2 0 1 1-2.8 2.8l-.1-.1a1.6 1.6 0 0 0-2.7 1.1v.3a2 2 0 1 1-4 0v-.2a1.6 1.6 0 0 0-2.8-1.1l-.1.1a2 2 0 1 1-2.8-2.8l.1-.1a1.6 1.6 0 0 0-1.1-2.7h-.3a2 2 0 1 1 0-4h.2a1.6 1.6 0 0 0 1.1-2.8l-.1-.1a2 2 0 1 1 2.8-2.8l.1.1a1.6 1.6 0 0 0 2.7-1.1v-.3a2 2 0 1 1 4 0v.2a1.6 1.6 0 0 0 2.8 1.1l.1-.1a2 2 0 1 1 2.8 2.8l-.1.1a1.6 1.6 0 0 0 1.1 2.7h.3a2 2 0 1 1 0 4h-.2a1.6 1.6 0 0 0-1.4 1z',
  1.8,
);
