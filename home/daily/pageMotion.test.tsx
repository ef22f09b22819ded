import { dailyCarouselCustomAnimation, heightBetweenPages } from './pageMotion';

test('a page turns in place, and lies flat at rest', () => {
  expect(dailyCarouselCustomAnimation(-3)).toEqual({
    opacity: 0,
    zIndex: 0,
    transform: [{ perspective: 680 }, { translateX: -22 }, { rotateY: '-12deg' }, { scale: 0.985 }],
  });
  expect(dailyCarouselCustomAnimation(0).transform).toEqual([{ translateX: 0 }, { rotateY: '0deg' }, { scale: 1 }]);
});

test('the height follows only between two measured pages', () => {
  const heights = [-0.5, 0, 0.5, 1.5, 2.5].map((position) => heightBetweenPages([200, 300, 0], position));
  expect(heights).toEqual([0, 0, 250, 0, 0]);
});
