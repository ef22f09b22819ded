import type { Play } from '../../device/libraries';
import { isReachable } from '../../device/network';

const NO_CONNECTION = { code: -6, description: 'net::ERR_CONNECTION_REFUSED' };

/** A page loads or fails; none of its scripts runs. */
const play: Play = ({ views, later }) => {
  views.happenings.on('mount', (view) => {
    const url = view.name === 'RNCWebView' && view.props.newSource?.uri;
    if (!url) return;
    views.emit(view, 'LoadingStart', { url, loading: true });
    later(() => {
      if (isReachable(url, true)) views.emit(view, 'LoadingFinish', { url, loading: false });
      else views.emit(view, 'LoadingError', { url, loading: false, ...NO_CONNECTION });
    });
  });
  return { modules: { RNCWebViewModule: {} }, expoModules: { WebViewSession: {} } };
};

export default play;
