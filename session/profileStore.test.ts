import AsyncStorage from '@react-native-async-storage/async-storage';

import { muteConsole } from '@/service/testConsole';
import { playService } from '@/service/testService';

import { useAuthStore } from './authStore';
import { unwrapProfileResponse, useUserProfileStore } from './profileStore';

const profiles = () => useUserProfileStore.getState();
const cacheKey = '@velta_native/user_profile:42';
let replies: { profile: object; identities: object };
let beforeReply: () => void;

beforeEach(async () => {
  await AsyncStorage.clear();
  profiles().clear();
  useAuthStore.setState({ user: null });
  useAuthStore.getState().bootstrap('42', 'token-42', 'CN');
  replies = {
    profile: { code: 200, data: { userId: '42', nickname: 'Ada', avatarUrl: ' a.png ' } },
    identities: { code: 0, data: { email: 'ada@example.com' } },
  };
  beforeReply = () => {};
  playService(({ path }) => {
    beforeReply();
    return path.endsWith('/identities') ? replies.identities : replies.profile;
  });
  muteConsole();
});

test.each([
  [
    { code: '200', data: { userId: '1', nickname: 'A', avatar: ' ', headImg: ' b ' } },
    { userId: '1', avatar: 'b' },
  ],
  [
    { userId: '1', nickname: 'A', level: 3 },
    { userId: '1', nickname: 'A', avatar: '', level: 3 },
  ],
  [{ code: 200, data: { userId: 1, nickname: 'A' } }, null],
  [{ code: 500, data: { userId: '1', nickname: 'A' } }, null],
  ['text', null],
])('reads the profile in %j', (reply, expected) => {
  const profile = unwrapProfileResponse(reply);
  if (expected) expect(profile).toMatchObject(expected);
  else expect(profile).toBeNull();
});

test('the cached profile shows first, then the one of the service', async () => {
  const entry = { profile: { userId: '42', nickname: 'Cached', avatar: '' }, shareCode: null, updatedAt: 1 };
  await AsyncStorage.setItem(cacheKey, JSON.stringify(entry));
  const shown: (string | undefined)[] = [];
  const unsubscribe = useAuthStore.subscribe(({ user }) => shown.push(user?.nickname));
  await profiles().bootstrap('42');
  unsubscribe();
  expect(shown).toEqual(['Cached', 'Ada']);
  expect(profiles()).toMatchObject({
    profile: { avatar: 'a.png' },
    accountIdentities: { email: 'ada@example.com' },
    refreshing: false,
  });
  expect(await AsyncStorage.getItem(cacheKey)).toContain('Ada');
});

test('a reply that comes after a change of user changes nothing', async () => {
  beforeReply = () => useAuthStore.getState().bootstrap('7', 'token-7', 'CN');
  await profiles().bootstrap('42');
  expect(profiles().profile).toBeNull();
  expect(useAuthStore.getState().user).toBeNull();
  expect(await AsyncStorage.getItem(cacheKey)).toBeNull();
});

test('a read that ran beside a change of the name does not undo it', async () => {
  await profiles().bootstrap('42');
  replies.identities = { code: 200, data: { email: 'new@example.com' } };
  beforeReply = () => useAuthStore.getState().setProfile({ userId: '42', nickname: 'Grace', avatar: '' });
  await profiles().refresh();
  expect(profiles()).toMatchObject({ profile: { nickname: 'Grace' }, accountIdentities: { email: 'new@example.com' } });
  expect(useAuthStore.getState().user?.nickname).toBe('Grace');
  expect(await AsyncStorage.getItem(cacheKey)).toContain('Grace');
});

test('without a profile the identities still arrive; a profile takes failed ones away', async () => {
  await profiles().bootstrap('42');
  replies = { profile: { code: 500 }, identities: { code: 200, data: { email: 'new@example.com' } } };
  await profiles().refresh();
  expect(profiles()).toMatchObject({ profile: { nickname: 'Ada' }, accountIdentities: { email: 'new@example.com' } });
  replies = { profile: { code: 200, data: { userId: '42', nickname: 'Eve' } }, identities: { code: 500 } };
  await profiles().refresh();
  expect(profiles()).toMatchObject({ profile: { nickname: 'Eve' }, accountIdentities: null });
});
