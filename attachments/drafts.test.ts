import { muteConsole } from '@/service/testConsole';
import { resetSessionOnLogout } from '@/session/logoutSteps';

import {
  type AttachmentDraft,
  EMPTY_ATTACHMENT_DRAFTS,
  prepareSendAttachments,
  seedComposerAttachmentsFromMessage,
  toEditResendAttachmentOptions,
  useAttachmentDraftStore,
} from './drafts';

const store = useAttachmentDraftStore.getState;
const card = (attachmentId: string) => ({ attachmentId, displayName: 'a.png', mimeType: 'image/png', size: 1 });
const draft = (status: AttachmentDraft['status'], attachmentId = 'a1'): Omit<AttachmentDraft, 'localId'> => ({
  status,
  displayName: 'a.png',
  mimeType: 'image/png',
  size: 1,
  ...(status === 'ready' && { attachment: card(attachmentId) }),
});

afterEach(() => useAttachmentDraftStore.setState({ byChatKey: {} }));

test.each([
  ['nothing', [], 'hi', { ok: true }],
  [
    'an upload that runs beside a failed one',
    [draft('failed'), draft('uploading')],
    'hi',
    { ok: false, reason: 'uploading' },
  ],
  ['a failed upload', [draft('failed'), draft('ready')], 'hi', { ok: false, reason: 'failed' }],
  ['a blank question', [draft('ready')], ' ', { ok: false, reason: 'empty_text_with_attachments' }],
  ['a card without an id', [draft('ready', '')], ' ', { ok: true }],
  [
    'a ready file',
    [draft('ready')],
    'hi',
    { ok: true, attachments: [{ attachmentId: 'a1' }], attachmentCards: [card('a1')] },
  ],
])('decides about sending with %s', (_case, drafts, text, answer) => {
  drafts.forEach((entry) => store().addDraft('chat', entry));
  expect(prepareSendAttachments('chat', text)).toMatchObject(answer);
});

test('moves drafts behind those of the other composer', () => {
  const first = store().addDraft('chat', draft('ready'));
  const second = store().addDraft('home:trade', draft('ready'));
  store().migrateDrafts('home:trade', 'home:trade');
  store().migrateDrafts('home:trade', 'chat');
  expect(
    store()
      .getDrafts('chat')
      .map(({ localId }) => localId),
  ).toEqual([first, second]);
  expect(store().getDrafts('home:trade')).toBe(EMPTY_ATTACHMENT_DRAFTS);
});

test('releases the temporary address of a removed draft once', () => {
  const revoke = jest.spyOn(URL, 'revokeObjectURL').mockImplementation(() => {});
  const localId = store().addDraft('chat', { ...draft('ready'), localPreviewUrl: 'blob:x' });
  store().removeDraft('chat', localId);
  store().removeDraft('chat', localId);
  expect(revoke.mock.calls).toEqual([['blob:x']]);
});

test('a sign-out empties every composer, also where no files can be removed', () => {
  muteConsole();
  const revoke = jest.spyOn(URL, 'revokeObjectURL');
  store().addDraft('home:trade', { ...draft('ready'), localPreviewUrl: 'blob:y' });
  store().addDraft('chat', draft('uploading'));
  resetSessionOnLogout('42');
  expect(store().byChatKey).toEqual({});
  expect(revoke.mock.calls).toEqual([['blob:y']]);
});

test('fills the composer from a message, and empties it for one without attachments', () => {
  seedComposerAttachmentsFromMessage('chat', [card('a1'), card(' ')]);
  expect(store().getDrafts('chat')).toMatchObject([{ localId: 'a1', status: 'ready', progress: 100 }]);
  seedComposerAttachmentsFromMessage('chat', [card('')]);
  expect(store().getDrafts('chat')).toBe(EMPTY_ATTACHMENT_DRAFTS);
  expect(toEditResendAttachmentOptions([card(' a1 '), card('')]).attachments).toEqual([{ attachmentId: 'a1' }]);
});
