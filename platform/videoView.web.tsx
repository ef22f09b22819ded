import { VideoView as LibraryVideoView, type VideoViewProps } from 'expo-video';
import { type ComponentRef, useLayoutEffect, useRef } from 'react';

/** In a browser `play` gives a promise, which fails when a pause comes too soon; the library leaves that uncaught. */
export function VideoView(props: VideoViewProps) {
  const view = useRef<ComponentRef<typeof LibraryVideoView>>(null);
  useLayoutEffect(() => {
    const video = view.current?.nativeRef.current as HTMLVideoElement | null | undefined;
    if (video) video.play = () => HTMLVideoElement.prototype.play.call(video).catch(() => undefined);
  }, []);
  return <LibraryVideoView ref={view} {...props} />;
}
