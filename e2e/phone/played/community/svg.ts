import type { Play } from '../../device/libraries';

/** Icons and charts are views like any other; nothing is drawn. */
const play: Play = () => ({ modules: { RNSVGSvgViewModule: {}, RNSVGRenderableModule: {} } });

export default play;
