/*
 * Runs the document host together with the real preview store and watches what is on screen and
 * what the opener receives. Fetch answers are held back and given by hand, and timers are fake, so
 * the tests decide the order of late texts and the moment of handing over.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';

import { muteConsole } from '@/service/testConsole';
import { useAuthStore } from '@/session/authStore';

import {
  closeNativeDocumentPreview,
  openNativeAttachmentPreview,
  openNativeDocumentPreview,
  setNativeAttachmentPdfOpener,
} from '../previews';
import { NativeDocumentPreviewHost } from './previewHosts';

/**
 * With an empty type, the kind of preview follows from the name's ending.
 */
const item = (name: string, url = `https://files.example/${name}`) => ({ url, displayName: name, mimeType: '' });
const opener = jest.fn();
let answers: ((text: string) => void)[];

/**
 * The preview's view is loaded on demand, so the name has to be waited for.
 */
async function openText(name: string) {
  await act(() => openNativeAttachmentPreview(item(name)));
  await screen.findByText(name);
}

beforeEach(() => {
  jest.useFakeTimers();
  muteConsole();
  // Fetches queue here in the order of their calls: answers[1] belongs to the second file opened.
  answers = [];
  globalThis.fetch = (() =>
    new Promise((resolve) =>
      answers.push((text) => resolve({ status: 200, text: async () => text } as Response)),
    )) as typeof fetch;
  // The store outlives a test, so an item left open would appear in the next render.
  closeNativeDocumentPreview();
  setNativeAttachmentPdfOpener(opener);
  render(<NativeDocumentPreviewHost />);
});

test('cuts a long text, drops the late text of an earlier file, and closes when the person leaves', async () => {
  await openText('a.txt');
  await openText('b.txt');
  // One character over the limit, and answered before the first file's text.
  await act(async () => answers[1]!('b'.repeat(400_001)));
  await act(async () => answers[0]!('late'));
  expect(screen.getByText(/已截断预览/).props.children).toBe(`${'b'.repeat(400_000)}\n\n…（内容过长，已截断预览）`);
  act(() => useAuthStore.setState({ userId: 'another' }));
  expect(screen.toJSON()).toBeNull();
});

test('the window has gone before the file leaves the app', async () => {
  await openText('a.txt');
  fireEvent.press(screen.getByLabelText('系统打开'));
  // The window closes at once, but the opener is called only after 80 ms.
  jest.advanceTimersByTime(79);
  expect([screen.toJSON(), opener.mock.calls]).toEqual([null, []]);
  jest.advanceTimersByTime(1);
  expect(opener).toHaveBeenCalledTimes(1);
});

test('a PDF goes to the opener; what is unsafe or unknown opens nothing', async () => {
  expect(await openNativeAttachmentPreview(item('a.pdf', 'javascript:alert(1)'))).toBeNull();
  expect(await openNativeAttachmentPreview(item('a.zip'))).toBeNull();
  expect(await openNativeAttachmentPreview(item('a.pdf'))).toBe('pdf');
  // This call skips the choice by type and puts the PDF into the store, so it is the mounted
  // preview that passes it on.
  await act(async () => openNativeDocumentPreview({ ...item('b.pdf'), kind: 'pdf' }));
  expect(opener.mock.calls).toMatchObject([[item('a.pdf')], [item('b.pdf')]]);
  expect(screen.toJSON()).toBeNull();
});
