import { defineTask, isTaskRegisteredAsync, unregisterTaskAsync } from 'expo-task-manager';

export const BACKGROUND_TOKEN_REFRESH_TASK = 'velta-native/background-token-refresh';

const TASK_SUCCEEDED = 1;

// The token is renewed in the foreground only. Older versions registered this task; a phone that still runs it finds it empty.
defineTask(BACKGROUND_TOKEN_REFRESH_TASK, async () => TASK_SUCCEEDED);

export async function unregisterBackgroundTokenRefresh() {
  try {
    if (await isTaskRegisteredAsync(BACKGROUND_TOKEN_REFRESH_TASK)) {
      await unregisterTaskAsync(BACKGROUND_TOKEN_REFRESH_TASK);
    }
  } catch (error) {
    // The browser build has no background tasks, so there is none to remove.
    if ((error as { code?: unknown } | null)?.code === 'ERR_UNAVAILABLE') return;
    console.warn('[backgroundTokenRefresh] unregister failed', error);
  }
}

export const disableBackgroundTokenRefresh = unregisterBackgroundTokenRefresh;
