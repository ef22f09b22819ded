import { withClassColor } from '@/platform/classColor';

import { LineIcon } from '../ui-kit/icons';

/** Icons of a header take the ink of the home and chat surfaces. */
export const SCREEN_HEADER_ICON_CLASS = 'text-home-ink';

const InkIcon = withClassColor(LineIcon);

const headerIcon = (d: string) =>
  function HeaderIcon() {
    return <InkIcon d={d} size={18.5} strokeWidth={2.2} className={SCREEN_HEADER_ICON_CLASS} />;
  };

export const PlusIcon = headerIcon('M12 5v14M5 12h14');
export const MenuIcon = headerIcon('M4 6h16M4 12h16M4 18h16');
export const HomeIcon = headerIcon(
  'M3.5 10.5 12 3.5l8.5 7V19a1.5 1.5 0 0 1-1.5 1.5H5A1.5 1.5 0 0 1 3.5 19zM9.5 20.5v-6h5v6',
);
