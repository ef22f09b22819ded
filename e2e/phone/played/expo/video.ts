import { emptyClass, SharedObject } from '../../device/expoObjects';
import type { Play } from '../../device/libraries';

const play: Play = () => {
  class VideoPlayer extends SharedObject {
    __expo_shared_object_id__ = 1;
    play() {}
    pause() {}
    replace() {}
  }
  return { expoModules: { ExpoVideo: { VideoPlayer, VideoThumbnail: emptyClass() } } };
};

export default play;
