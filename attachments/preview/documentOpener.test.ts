/*
 * Checks how a document reaches another app and which toast is left when it does not. The helper
 * replaces the device's file functions and lets the view request and the link opener succeed or
 * fail, then runs the real opener and reads the toast store. File names are checked directly.
 */
import { startActivityAsync } from 'expo-intent-launcher';
import { openURL } from 'expo-linking';

import { deviceFiles, type DeviceFilesFacility } from '@/platform/deviceFiles';
import { muteConsole } from '@/service/testConsole';
import { useToastStore } from '@/service/toast/globalToast';
import { setAuthCredentials } from '@/session/credentials';

import { cacheFileName, openDocumentInOtherApp } from './documentOpener';

// Jest lifts these mocks above the imports, so the opener is loaded with them in place.
jest.mock('expo-intent-launcher', () => ({ startActivityAsync: jest.fn() }));
jest.mock('expo-linking', () => ({ openURL: jest.fn() }));

const REMOTE = 'https://files.example/1';
const fail = () => Promise.reject(new Error('no'));
/**
 * Throws before there is a promise, unlike fail, so both ways of failing are covered.
 */
const failAtOnce = () => {
  throw new Error('no');
};

/** Resolves with the toast that is left. */
async function open(url: string, files: Partial<DeviceFilesFacility> = {}, { view = true, link = true } = {}) {
  muteConsole();
  useToastStore.setState({ toast: null });
  // Without an implementation the mock returns undefined, which the opener counts as success.
  (startActivityAsync as jest.Mock).mockImplementation(view ? undefined : fail);
  (openURL as jest.Mock).mockImplementation(link ? undefined : fail);
  // The three defaults are written anew on each call, so an earlier call's replacement of one of
  // them does not last.
  Object.assign(deviceFiles, {
    cacheDirectory: () => 'file:///cache/',
    download: async (_url, directory, name) => ({ status: 200, file: directory + name }),
    contentAddress: async (file) => file.replace('file:', 'content:'),
    ...files,
  } satisfies Partial<DeviceFilesFacility>);
  // The opener goes by the name, not by this mimeType: 'report' has no ending and is handed over
  // as a PDF.
  await openDocumentInOtherApp({ url, displayName: 'report', mimeType: 'text/plain' });
  return useToastStore.getState().toast?.message;
}

// A colon and the space after it become two underscores. In the last row the cut at 80 removes
// '.md', and since the full name is no PDF, '.txt' is added.
test.each([
  ['Q3 results: final.txt', 'Q3_results__final.txt'],
  ['../..', '.._...pdf'],
  [' ', 'attachment.pdf'],
  [`${'a'.repeat(100)}.md`, `${'a'.repeat(80)}.txt`],
])('%s is saved as %s', (name, saved) => expect(cacheFileName(name)).toBe(saved));

test('a downloaded copy goes to the view request, and only then to the link opener', async () => {
  await open(REMOTE);
  const data = expect.stringMatching(/^content:\/\/\/cache\/attach-preview-\d+-report\.pdf$/);
  expect(startActivityAsync).toHaveBeenCalledWith(expect.any(String), { data, type: 'application/pdf', flags: 1 });
  expect(openURL).not.toHaveBeenCalled();
  // A failed content address leaves the file address itself, which the link opener then accepts.
  expect(await open('file:///a.pdf', { contentAddress: fail }, { view: false })).toBeUndefined();
  expect(openURL).toHaveBeenCalledWith('file:///a.pdf');
});

// The sign-in happens inside the download, between the opener's two looks at the person.
test('a file goes unopened when somebody else has signed in during its download', async () => {
  const remove = jest.fn(async () => {});
  await open(REMOTE, {
    async download() {
      setAuthCredentials({ userId: 'another', token: 'token' });
      return { status: 200, file: 'file:///cache/report.pdf' };
    },
    remove,
  });
  expect(startActivityAsync).not.toHaveBeenCalled();
  expect(remove).toHaveBeenCalledWith('file:///cache/report.pdf');
});

// A later toast replaces the one shown at the start of a download. Without a cache directory that
// first toast is not reached either, hence undefined.
test.each([
  [REMOTE, { cacheDirectory: () => undefined }, undefined],
  [REMOTE, { download: async () => ({ status: 404 }) }, '文件下载失败，请稍后重试'],
  [REMOTE, { download: fail }, '文件打开失败，请稍后重试'],
  [REMOTE, { cacheDirectory: failAtOnce }, '文件打开失败，请稍后重试'],
  [REMOTE, { contentAddress: fail }, '无法打开文件'],
  [REMOTE, {}, '无法打开文件，请安装 PDF 阅读器后重试'],
  ['content://1', {}, '无法打开文件'],
])('%s with %p ends in the toast %s', async (url, files, toast) => {
  expect(await open(url, files, { view: false, link: false })).toBe(toast);
});
