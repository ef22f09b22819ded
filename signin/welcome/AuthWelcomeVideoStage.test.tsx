import { act, render } from '@testing-library/react-native';

import { authWelcomeCarouselHeight, authWelcomeVideoCoverLayout, AuthWelcomeVideoStage } from './AuthWelcomeVideoStage';

type Listener = (event: { currentTime: number }) => void;

class mockPlayer {
  playing = false;
  currentTime = 3;
  duration = 4;
  listeners = new Map<string, Listener>();
  play = () => void (this.playing = true);
  pause = () => void (this.playing = false);
  addListener = (event: string, listener: Listener) => {
    this.listeners.set(event, listener);
    return { remove: () => this.listeners.delete(event) };
  };
  reach = (currentTime: number) => act(() => this.listeners.get('timeUpdate')?.({ currentTime }));
  end = () => act(() => this.listeners.get('playToEnd')?.({ currentTime: this.duration }));
}
const mockPlayers: mockPlayer[] = [];
jest.mock('expo-video', () => {
  const { useState } = jest.requireActual<typeof import('react')>('react');
  return {
    useVideoPlayer: () =>
      useState(() => {
        const player = new mockPlayer();
        mockPlayers.push(player);
        return player;
      })[0],
    VideoView: require('react-native').View,
  };
});

function start() {
  mockPlayers.length = 0;
  const view = render(<AuthWelcomeVideoStage />);
  const [intro, loop] = mockPlayers as [mockPlayer, mockPlayer];
  const state = () => [intro.playing && 'intro', loop.playing && 'loop'].filter(Boolean);
  return { view, intro, loop, state };
}

test('the intro covers its box and is centred in it', () => {
  expect(authWelcomeCarouselHeight(390)).toBeCloseTo(523.12);
  const { videoWidth, videoHeight, videoLeft, videoTop } = authWelcomeVideoCoverLayout(390, 523.12);
  expect([videoWidth, videoHeight, videoLeft, videoTop].map((size) => Number(size.toFixed(2)))).toEqual([
    929.99, 523.12, -270, 0,
  ]);
});

test('the loop takes over a moment before the end, and each return begins anew', () => {
  const { view, intro, loop, state } = start();
  expect([intro.currentTime, state()]).toEqual([0, ['intro']]);
  intro.reach(3.7);
  expect(state()).toEqual(['intro']);
  intro.reach(3.76);
  expect([loop.currentTime, state(), intro.listeners.size]).toEqual([0, ['loop'], 0]);

  view.rerender(<AuthWelcomeVideoStage paused />);
  expect(state()).toEqual([]);
  intro.currentTime = 2;
  view.rerender(<AuthWelcomeVideoStage />);
  expect([intro.currentTime, state()]).toEqual([0, ['intro']]);
  view.rerender(<AuthWelcomeVideoStage paused />);
  intro.reach(3.9);
  view.rerender(<AuthWelcomeVideoStage />);
  expect(state()).toEqual(['intro']);
});

test.each([NaN, Infinity, 0, 0.6])('with a duration of %p only the end hands over early positions', (duration) => {
  const { intro, state } = start();
  intro.duration = duration;
  intro.reach(0.5);
  expect(state()).toEqual(['intro']);
  intro.end();
  expect(state()).toEqual(['loop']);
});
