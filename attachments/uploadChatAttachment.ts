import { botApi } from '@/chat/engine/chatService';
import { deviceFiles, type FileUpload } from '@/platform/deviceFiles';
import type { AttachmentRegistration } from '@/service/api/BotApi';
import { replyCode } from '@/service/utils/unknownValues';
import { getAuthCredentials } from '@/session/credentials';

import type { UploadRequest } from './attachComposer';
import { copyToCache, isYetToCopy, withStagedCopy } from './deviceCopies';
import { type AttachmentCard, type AttachmentSource, watchPerson } from './drafts';
import { buildOssSignedPutUrl, buildVeltaAttachmentObjectKey, VELTA_ATTACHMENT_OSS_MAPPING_KEY } from './objectStorage';
import { attachmentUploadPercent, resolveAttachmentMime } from './rules';
import { createTokenSource, describeRefusal, destinationOf } from './storageAccess';
import { kindOfError, messageForLog, normalizeUploadError, uploadError } from './uploadErrors';

const LOG = '[uploadAttachment]';
const CANCELLED = '上传已取消';
const NOT_REGISTERED = '附件登记失败';

/** One person's credential never signs the uploads of the next. */
let tokens: { userId: string; get: ReturnType<typeof createTokenSource> } | undefined;

function tokenFor(userId: string) {
  if (tokens?.userId !== userId) tokens = { userId, get: createTokenSource() };
  return tokens.get();
}

function stopUnlessSignedIn(userId: string) {
  if (getAuthCredentials().userId !== userId) throw uploadError(CANCELLED);
}

async function put(upload: FileUpload) {
  const reply = await deviceFiles.upload(upload);
  if (!reply) throw uploadError(CANCELLED);
  if (reply.status < 200 || reply.status > 299) {
    console.warn(LOG, 'storage refused', reply.status);
    throw new Error(`OSS 上传失败: ${describeRefusal(reply.status, reply.body)}`);
  }
}

/** The upload task cannot read every file that a picker hands over; it can always read the app's own cache. */
async function putWithRetry(upload: FileUpload) {
  try {
    await put(upload);
  } catch (error) {
    const message = messageForLog(normalizeUploadError(error));
    console.warn(LOG, 'native put failed, retry via staged copy', { message });
    await withStagedCopy(upload.file, (file) => put({ ...upload, file }));
  }
}

async function register(registration: AttachmentRegistration): Promise<AttachmentCard> {
  const reply = await botApi.registerAttachment(registration);
  const code = replyCode(reply?.code);
  const isAccepted = code === 0 || code === 200;
  // Without an id the file would look ready and be left out of the question.
  if (isAccepted && reply.data?.attachmentId) return readCard(reply.data, registration);
  // An accepted call has "success" for a message.
  const reason = isAccepted ? '' : reply?.message;
  const errorCode = Number.isNaN(code) ? String(reply.code) : reply?.errorCode;
  throw uploadError(reason || NOT_REGISTERED, errorCode, !reason);
}

/** A field of the wrong kind gives way to what was registered. */
function readCard(card: AttachmentCard, { fileName, mimeType, size }: AttachmentRegistration): AttachmentCard {
  const registered = { displayName: fileName, mimeType, size, previewUrl: '' };
  const fields: Record<string, unknown> = { ...card };
  const mended = Object.entries(registered).filter(([name, own]) => typeof (fields[name] ?? own) !== typeof own);
  return { ...card, ...Object.fromEntries(mended) };
}

type SourceUpload = UploadRequest & { source: AttachmentSource };

/** `file` is the source itself, or its staged copy. */
async function storeAndRegister(file: string, userId: string, { source, chatId, onProgress }: SourceUpload) {
  const viaTemp = file !== source.uri;
  const mimeType = resolveAttachmentMime(source.mimeType, source.name);
  const size = (await deviceFiles.sizeOf(file).catch(() => undefined)) || source.size;
  if (!(size > 0)) throw uploadError('文件是空的，请重新选择');

  stopUnlessSignedIn(userId);
  const token = await tokenFor(userId);
  stopUnlessSignedIn(userId);
  const mapping = destinationOf(token, VELTA_ATTACHMENT_OSS_MAPPING_KEY);
  const { folder } = mapping;
  const objectKey = buildVeltaAttachmentObjectKey({ folder, userId, mimeType, fileNameHint: source.name });
  const url = buildOssSignedPutUrl({ token, mapping, objectKey, mimeType });

  console.log(LOG, 'oss put', { size, mime: mimeType, chatId: chatId ?? null, viaTemp });
  await (viaTemp ? put : putWithRetry)({
    url,
    file,
    contentType: mimeType,
    onProgress(sent, total) {
      const percent = attachmentUploadPercent(sent, total > 0 ? total : size);
      if (percent !== undefined) onProgress?.(percent);
    },
  });
  onProgress?.(100);

  stopUnlessSignedIn(userId);
  const card = await register({ objectKey, fileName: source.name, mimeType, size, ...(chatId && { chatId }) });
  onProgress?.(100);
  return card;
}

async function uploadSource(request: SourceUpload) {
  const { userId } = getAuthCredentials();
  if (!userId) throw uploadError('请先登录后再上传附件');
  const { uri } = request.source;
  const uploadFile = (file: string) => storeAndRegister(file, userId, request);
  return /^(?:file:|\/)/.test(uri) ? uploadFile(uri) : withStagedCopy(uri, uploadFile);
}

function uploadBrowserFile(file: File, request: UploadRequest) {
  const source = { uri: URL.createObjectURL(file), name: file.name, mimeType: file.type, size: file.size };
  return uploadSource({ ...request, source }).finally(() => URL.revokeObjectURL(source.uri));
}

/** Stores a picked file and registers it with the chat service. Rejects with an `UploadError`. */
export async function uploadChatAttachment(request: UploadRequest): Promise<AttachmentCard> {
  const { source } = request;
  try {
    return await ('uri' in source ? uploadSource({ ...request, source }) : uploadBrowserFile(source, request));
  } catch (thrown) {
    const error = normalizeUploadError(thrown);
    console.error(LOG, 'upload threw', { message: messageForLog(error), code: error.code });
    throw error;
  }
}

/** Reads a document once from where it was picked: the copy stays for its previews and for later tries. */
export async function uploadPickedFile(request: UploadRequest): Promise<AttachmentCard> {
  const { source, onCopied } = request;
  if (!isYetToCopy(source)) return uploadChatAttachment(request);
  const isStillHere = watchPerson();
  // Other apps tell by the ending how to open it.
  const [ending] = /\.\w{1,8}$/.exec(source.name) ?? [];
  const uri = await copyToCache(source.uri, ending).catch((error: unknown) => {
    console.warn(LOG, 'document could not be read', kindOfError(error));
    throw uploadError('无法读取本地文件');
  });
  if (!isStillHere()) {
    await deviceFiles.remove(uri).catch(() => {});
    throw uploadError(CANCELLED);
  }
  onCopied?.(uri);
  return uploadChatAttachment({ ...request, source: { ...source, uri } });
}
