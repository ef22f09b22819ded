import { act, renderHook } from '@testing-library/react-native';

import { chatSessionRegistry } from '@/chat/engine/sessionRegistry';
import { resetSessionOnLogout } from '@/session/logoutSteps';

import type { UploadRequest } from './attachComposer';
import { type AttachmentCard, useAttachmentDraftStore } from './drafts';
import { type AttachComposerOptions, useAttachComposer } from './useAttachComposer';

const CARD = { attachmentId: 'a1', displayName: 'a.png', mimeType: 'image/png', size: 5 };
const picture = (name: string, size = 5) => ({ uri: `file:///${name}`, name, mimeType: '', size });

let people = 0;

async function mount() {
  const uploads: (UploadRequest & { resolve(card: AttachmentCard): void; reject(error: unknown): void })[] = [];
  const options = {
    chatKey: 'chat',
    userId: `user${++people}`,
    upload: (request) => new Promise((resolve, reject) => uploads.push({ ...request, resolve, reject })),
    onNotify: jest.fn(),
    onRequireLogin: jest.fn(),
    analytics: { onTipDismiss: jest.fn(), onPanelOpen: jest.fn() },
  } satisfies AttachComposerOptions;
  const { result, rerender } = renderHook(
    (changes: Partial<AttachComposerOptions>) => useAttachComposer({ ...options, ...changes }),
    { initialProps: {} },
  );
  await act(async () => {});
  const enqueue = (...sources: ReturnType<typeof picture>[]) => act(() => void result.current.enqueueFiles(sources));
  return { ...options, result, rerender, uploads, enqueue };
}

beforeEach(() => useAttachmentDraftStore.setState({ byChatKey: {} }));

test('uploads one file after the other, tells of refusals and failures, and retries', async () => {
  const { result, uploads, enqueue, onNotify, analytics } = await mount();
  enqueue(picture('a.png'), picture('huge.png', 1e9), picture('b.png'));
  act(() => uploads[0]!.onProgress?.(40));
  expect(result.current.drafts).toMatchObject([{ progress: 40, localPreviewUrl: 'file:///a.png' }]);

  await act(async () => uploads[0]!.resolve(CARD));
  await act(async () => uploads[1]!.reject({ code: 'ATTACHMENT_EXPIRED' }));
  expect(onNotify.mock.calls.flat()).toEqual(['图片不能超过 20MB，请压缩后重试', '附件已过期，请重新上传']);
  expect(result.current.drafts).toMatchObject([{ status: 'ready', attachment: CARD }, { status: 'failed' }]);
  expect(analytics.onTipDismiss.mock.calls).toEqual([['pick_success']]);

  const retry = () => act(() => void result.current.retryDraft(result.current.drafts[1]!.localId));
  retry();
  retry();
  expect(uploads).toHaveLength(3);
  expect(result.current.drafts[1]).toMatchObject({ status: 'uploading', progress: 0, errorMessage: undefined });
});

test('the rest of a batch follows the chat to its id, also when the first file has been removed', async () => {
  const { result, rerender, uploads, enqueue } = await mount();
  rerender({ chatKey: 'draft-1' });
  enqueue(picture('a.png'), picture('b.png'), picture('c.png'));
  act(() => result.current.removeDraft(result.current.drafts[0]!.localId));
  act(() => {
    chatSessionRegistry.rename('draft-1', 'c1');
    useAttachmentDraftStore.getState().migrateDrafts('draft-1', 'c1');
  });
  rerender({ chatKey: 'c1', chatId: 'c1' });
  await act(async () => uploads[0]!.resolve(CARD));
  await act(async () => uploads[1]!.resolve(CARD));
  expect(result.current.drafts.map(({ displayName }) => displayName)).toEqual(['b.png', 'c.png']);
  expect(uploads.map(({ chatId }) => chatId)).toEqual([undefined, 'c1', 'c1']);
});

test.each(['chat#beside-edit', 'another chat'])('a file that has gone to "%s" meanwhile', async (place) => {
  const { uploads, enqueue, onNotify } = await mount();
  enqueue(picture('a.png'));
  const { migrateDrafts, getDrafts } = useAttachmentDraftStore.getState();
  act(() => migrateDrafts('chat', place));
  await act(async () => uploads[0]!.reject(new Error('full')));
  const isOwn = place !== 'another chat';
  expect(getDrafts(place)).toMatchObject([{ status: isOwn ? 'failed' : 'uploading' }]);
  expect(onNotify.mock.calls).toEqual(isOwn ? [['full']] : []);
});

test('a removed draft fails silently, and a batch ends with the sign-out', async () => {
  const { result, uploads, enqueue, onNotify } = await mount();
  enqueue(picture('a.png'), picture('b.png'), picture('c.png'));
  act(() => result.current.removeDraft(result.current.drafts[0]!.localId));
  await act(async () => uploads[0]!.reject(new Error('gone')));
  expect(result.current.drafts).toMatchObject([{ displayName: 'b.png' }]);

  act(() => resetSessionOnLogout('7'));
  await act(async () => uploads[1]!.resolve(CARD));
  expect(uploads).toHaveLength(2);
  expect(result.current.drafts).toEqual([]);
  expect(onNotify).not.toHaveBeenCalled();
});

test('the panel opens only for a signed-in person and an enabled composer', async () => {
  const { result, rerender, analytics, onRequireLogin } = await mount();
  const toggle = () => {
    act(() => result.current.togglePanel());
    return result.current.panelOpen;
  };
  expect([toggle(), toggle(), toggle()]).toEqual([true, false, true]);
  expect(analytics.onPanelOpen).toHaveBeenCalledTimes(2);
  expect(analytics.onTipDismiss.mock.calls).toEqual([['plus_btn']]);

  rerender({ disabled: true });
  expect([result.current.panelOpen, toggle()]).toEqual([false, false]);
  rerender({ userId: null });
  expect(toggle()).toBe(false);
  expect(onRequireLogin).toHaveBeenCalledTimes(1);
});
