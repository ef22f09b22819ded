import Svg, { Path } from 'react-native-svg';
import { withUniwind } from 'uniwind';

/** Icons of a header take the ink of the home and chat surfaces. */
export const SCREEN_HEADER_ICON_CLASS = 'text-home-ink';

const InkSvg = withUniwind(Svg, { color: { fromClassName: 'className', styleProperty: 'color' } });

const headerIcon = (...paths: string[]) =>
  function HeaderIcon() {
    return (
      <InkSvg className={SCREEN_HEADER_ICON_CLASS} width={18.5} height={18.5} viewBox="0 0 24 24" fill="none">
        {paths.map((d) => (
          <Path key={d} d={d} stroke="currentColor" strokeWidth={2.2} strokeLinecap="round" strokeLinejoin="round" />
        ))}
      </InkSvg>
    );
  };

export const PlusIcon = headerIcon('M12 5v14', 'M5 12h14');
export const MenuIcon = headerIcon('M4 6h16', 'M4 12h16', 'M4 18h16');
export const HomeIcon = headerIcon(
  'M3.5 10.5 12 3.5l8.5 7V19a1.5 1.5 0 0 1-1.5 1.5H5A1.5 1.5 0 0 1 3.5 19z',
  'M9.5 20.5v-6h5v6',
);
