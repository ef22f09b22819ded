import { expect, test } from './fixtures';

test('a push that carries only data shows although the app is closed', async ({ startPhone }) => {
  const phone = startPhone({ isClosed: true });
  const custom = JSON.stringify({ msgId: 'm1', title: 'Gold', content: 'Up 2% today' });
  const task = { taskName: 'velta-background-notification-task', eventId: 'event-1' };
  const push = { data: { dataString: null, custom }, notification: null, messageId: '0:1' };
  phone.device
    .emitterOf('ExpoTaskManager')
    .emit('TaskManager.executeTask', phone.device.own({ data: push, error: null, executionInfo: task }));

  await phone.until('the end of the task', () => phone.calls('ExpoTaskManager.notifyTaskFinishedAsync').length > 0);
  expect(phone.calls('ExpoNotificationScheduler.scheduleNotificationAsync')).toMatchObject([
    ['m1', { title: 'Gold', body: 'Up 2% today' }, { type: 'channel', channelId: 'important' }],
  ]);
  expect(phone.shown()).toEqual([]);
});
