import { lineIcon } from '../ui-kit/icons';

export const ShareIcon = lineIcon('M12 15V4M8.5 7.5L12 4l3.5 3.5M7 11H5.5v9h13v-9H17');
export const ShieldIcon = lineIcon('M12 3l7.5 3v5.5c0 4.5-3 7.8-7.5 9.5-4.5-1.7-7.5-5-7.5-9.5V6zM12 8v4.5M12 15.8v.1');
export const CloudOfflineIcon = lineIcon(
  'M4 4l16 16M9.5 6.3A6 6 0 0 1 17.7 11 4 4 0 0 1 20.4 17.3M6.6 9.2A5.9 5.9 0 0 0 6.3 11 4 4 0 0 0 7 19h10',
);
