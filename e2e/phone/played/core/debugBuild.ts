import type { Play } from '../../device/libraries';

const play: Play = ({ js, own, settings }) => {
  const metro = settings.metro ?? (js.__DEV__ ? 'http://localhost:8081' : undefined);
  // A debug bundle makes this of its script's address; any other is given it, to stand in for one.
  if (metro && !js.__DEV__) js.location = new URL(metro);
  const scriptURL = js.__DEV__ ? `${metro}/index.bundle?platform=android&dev=true` : 'assets://index.android.bundle';
  return {
    modules: {
      SourceCode: { getConstants: () => own({ scriptURL }) },
      DevSettings: {},
      DevLoadingView: {},
      DevMenu: {},
      LogBox: {},
    },
  };
};

export default play;
