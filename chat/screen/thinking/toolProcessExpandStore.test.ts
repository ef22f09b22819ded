/*
 * Checks how the store joins flags saved on the device with toggles made in memory, and what it
 * does with unusable saved data. Each test first writes the saved text and resets the state.
 */
import AsyncStorage from '@react-native-async-storage/async-storage';

import { TOOL_PROCESS_EXPANDED_KEY } from '@/session/storage/storageKeys';

import { useToolProcessExpandStore } from './toolProcessExpandStore';

const { hydrate, setExpanded } = useToolProcessExpandStore.getState();
const stored = async () => JSON.parse((await AsyncStorage.getItem(TOOL_PROCESS_EXPANDED_KEY)) ?? 'null');

/** What memory holds after the start of the app. */
async function restartWith(flags: string) {
  await AsyncStorage.setItem(TOOL_PROCESS_EXPANDED_KEY, flags);
  useToolProcessExpandStore.setState({ expanded: {}, hydrated: false });
}

test('a panel toggled while the stored flags are read joins them, and wins', async () => {
  await restartWith('{"a":true,"b":true}');
  // Not awaited, so that the toggle comes before the read has finished.
  const reading = hydrate();
  await Promise.all([setExpanded('b', false), reading]);
  expect(useToolProcessExpandStore.getState()).toMatchObject({ expanded: { a: true, b: false }, hydrated: true });
  await setExpanded('c', true);
  expect(await stored()).toEqual({ a: true, b: false, c: true });
});

// The cases are cut-off JSON, a null, an array whose entry is no boolean, and a flag of the wrong
// type.
test.each(['{"a":', 'null', '[1]', '{"a":"yes"}'])('stored flags that make no sense start empty: %s', async (flags) => {
  await restartWith(flags);
  await hydrate();
  expect(useToolProcessExpandStore.getState()).toMatchObject({ expanded: {}, hydrated: true });
});
