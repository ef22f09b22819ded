import type { Play } from '../../device/libraries';

/** Icons and charts are views like any other; nothing is drawn. */
const play: Play = (device) => {
  device.views.happenings.on('props', (name, { d }) => {
    if (name === 'RNSVGPath' && /Infinity|NaN/.test(d)) device.crash(`Invalid number in the path "${d}"`);
  });
  return { modules: { RNSVGSvgViewModule: {}, RNSVGRenderableModule: {} } };
};

export default play;
