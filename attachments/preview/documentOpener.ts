/*
 * Gives a document to another app. A web address is downloaded into the cache first, while other
 * addresses are used where they are; both paths then try a view request and, if that fails, the
 * link opener. Steps that may fail run through one wrapper that logs the error and returns
 * undefined, so the caller picks the next step or the toast.
 */
import { deviceFiles } from '@/platform/deviceFiles';
import { openFile, openLink } from '@/platform/links';
import { showGlobalToast } from '@/service/toast/globalToast';

import { watchPerson } from '../drafts';
import { type AttachmentPreviewItem, PREVIEW_LOG } from '../previews';
import { ATTACHMENT_PDF_MIME, guessMimeFromName, isDocumentFileName } from '../rules';
import { kindOfError } from '../uploadErrors';

const CANNOT_OPEN = '无法打开文件';
const LONGEST_NAME = 80;

const isRemote = (address: string) => /^https?:\/\//i.test(address);

/**
 * A name without a document ending counts as a PDF, so 'report' is opened as one.
 */
const typeByName = (name: string) => (isDocumentFileName(name) ? guessMimeFromName(name) : ATTACHMENT_PDF_MIME);

export function cacheFileName(displayName: string): string {
  // Each forbidden character gives one underscore, but a whole run of white space gives one too:
  // 'a:  b' becomes 'a__b'. The cut comes before the ending is looked for, as it may remove it.
  const name = (displayName.trim() || 'attachment')
    .replace(/[/\\?%*:|"<>]|\s+/g, '_')
    .slice(0, LONGEST_NAME)
    // Half an emoji is no file name.
    .replace(/[\uD800-\uDBFF]$/, '');
  if (/\.[a-z\d]{1,8}$/i.test(name)) return name;
  return `${name}.${typeByName(displayName) === ATTACHMENT_PDF_MIME ? 'pdf' : 'txt'}`;
}

/** Nothing when the step fails. */
async function attempt<Result>(step: string, run: () => Promise<Result>): Promise<{ result: Result } | undefined> {
  try {
    // The wrapping object marks success even when the step returns nothing. Awaiting inside the
    // try catches a rejection as well as an immediate throw.
    return { result: await run() };
  } catch (error) {
    console.warn(PREVIEW_LOG, `${step} failed`, kindOfError(error));
    return undefined;
  }
}

const contentAddressOf = async (file: string) =>
  (await attempt('content address', () => deviceFiles.contentAddress(file)))?.result;

/** Whether some app has taken the file. */
const handOver = async (address: string, displayName: string) =>
  Boolean(
    (await attempt('view request', () => openFile(address, typeByName(displayName)))) ??
    (await attempt('link opener', () => openLink(address))),
  );

async function downloadAndOpen(url: string, displayName: string) {
  const directory = deviceFiles.cacheDirectory();
  if (!directory) return console.warn(PREVIEW_LOG, 'no cache directory');
  showGlobalToast('正在打开文件…');
  const name = `attach-preview-${Date.now()}-${cacheFileName(displayName)}`;
  // Must be taken before the download, or a change of person during the wait would go unnoticed.
  const isStillHere = watchPerson();
  const { status, file } = await deviceFiles.download(url, directory, name);
  // One person's file must neither open in front of the next nor stay.
  if (!isStillHere()) return file && deviceFiles.remove(file).catch(() => {});
  if (!file) {
    console.warn(PREVIEW_LOG, 'download refused', { status });
    return showGlobalToast('文件下载失败，请稍后重试');
  }
  // Other apps get a content address here; a downloaded file without one is not offered at all.
  const address = await contentAddressOf(file);
  if (!address) return showGlobalToast(CANNOT_OPEN);
  if (!(await handOver(address, displayName))) showGlobalToast('无法打开文件，请安装 PDF 阅读器后重试');
}

async function openRemote(url: string, displayName: string) {
  // Failures that downloadAndOpen reports itself still count as done, so a second toast comes only
  // after an error was thrown.
  const done = await attempt('remote file', () => downloadAndOpen(url, displayName));
  if (!done) showGlobalToast('文件打开失败，请稍后重试');
}

async function openLocal(url: string, displayName: string) {
  // A local file whose content address fails is still tried under its own address.
  const address = (url.startsWith('file://') && (await contentAddressOf(url))) || url;
  if (!(await handOver(address, displayName))) showGlobalToast(CANNOT_OPEN);
}

/** Hands a document to another app, a remote one as a downloaded copy. Each failure ends in a toast. */
export async function openDocumentInOtherApp({ url, displayName }: AttachmentPreviewItem): Promise<void> {
  try {
    console.log(PREVIEW_LOG, 'opener start', { scheme: url.split(':', 1)[0] });
    await (isRemote(url) ? openRemote : openLocal)(url, displayName);
  } catch (error) {
    console.warn(PREVIEW_LOG, 'opener failed', kindOfError(error));
    // Showing the toast may itself throw; the wrapper keeps the returned promise from rejecting.
    await attempt('toast', async () => showGlobalToast('文件打开失败'));
  }
}
