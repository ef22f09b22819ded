import { fireEvent, render, screen } from '@testing-library/react-native';
import { Image } from 'expo-image';

import { buildOssLqipUrl, ChatRemoteImage, resolveImagePlaceholder, withImageCacheBust } from './ChatRemoteImage';

const STORED = 'https://oss-1.quintara.com/a.png?v=1';

test.each([
  [STORED, 'LEHV6nWB', 'blurhash'],
  [STORED, 'LEHV6', 'lqip'],
  [`${STORED}&OSSAccessKeyId=1`, undefined, 'shimmer'],
  ['https://other.com/a.png', undefined, 'shimmer'],
  ['', undefined, 'shimmer'],
])('shows in place of %j with the hash %j: %s', (address, hash, kind) => {
  expect(resolveImagePlaceholder(address, hash).kind).toBe(kind);
});

test('asks the storage service for a small copy', () => {
  const copy = new URL(buildOssLqipUrl(STORED)!);
  expect(copy.searchParams.get('x-oss-process')).toBe('image/resize,w_40/quality,q_40/blur,r_20,s_10/format,webp');
  expect(copy.searchParams.get('v')).toBe('1');
});

test.each([
  ['https://a.co/x?_cr=1', 2, 'https://a.co/x?_cr=2'],
  ['not an address?a', 1, 'not an address?a&_cr=1'],
  ['https://a.co/x?Signature=1', 2, 'https://a.co/x?Signature=1'],
  ['https://a.co/x', 0, 'https://a.co/x'],
])('loads %j at try %d from %j', (address, retry, loaded) => {
  expect(withImageCacheBust(address, retry)).toBe(loaded);
});

test('fits into its box, and is tried again by a press when it fails', () => {
  const onPress = jest.fn();
  render(<ChatRemoteImage src=" https://a.co/x.png " alt="chart" onPress={onPress} />);
  const image = () => screen.UNSAFE_getByType(Image);
  const button = (name: string) => screen.getByRole('button', { name });
  fireEvent(image(), 'load', { source: { width: 1000, height: 500 } });
  expect(button('chart')).toHaveStyle({ width: 240, height: 120 });
  fireEvent.press(button('chart'));
  fireEvent(image(), 'error');
  fireEvent.press(button('加载失败，点击重试'));
  expect(image().props.source).toMatchObject({ uri: 'https://a.co/x.png?_cr=1' });
  expect(button('chart')).toHaveStyle({ width: 240, height: 240 });
  expect(onPress).toHaveBeenCalledTimes(1);
});

test('an address that has failed is loaded anew when it comes back', () => {
  render(<ChatRemoteImage src="https://a.co/1.png" />);
  fireEvent(screen.UNSAFE_getByType(Image), 'error');
  screen.rerender(<ChatRemoteImage src="https://a.co/2.png" />);
  screen.rerender(<ChatRemoteImage src="https://a.co/1.png" />);
  expect(screen.UNSAFE_getByType(Image).props.source).toMatchObject({ uri: 'https://a.co/1.png' });
});
