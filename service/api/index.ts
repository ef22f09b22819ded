// For code outside the service client. It leads to the phone-number data: whatever the first screen needs
// imports the single files.
export * from './AccountApi';
export * from './AuthApi';
export * from './BotApi';
export * from './CommonApi';
export * from './ConfigurationQuestionApi';
export * from './HotCardApi';
export * from './ProfileApi';
export * from './SearchApi';
export * from './StorageApi';
export * from './ToolPresentationApi';
export * from './VeltaAuthApi';
export * from './VeltaBrokerApi';
export * from './VeltaCardApi';
export * from './VeltaConfigApi';

export * from './enums';
export * from './notificationProtocol';
export * from './questionAnswers';
export * from './streamCapabilities';

export {
  API_BASE_URL,
  API_BASE_URL_VELTA,
  API_BASE_VELTA_URL,
  FEED_WS_URL,
  getApiUrl,
  getApiUrlVelta,
  getVeltaUrl,
  isServerSide,
} from '../appEnv';
export {
  API_ERROR_CODES,
  API_INIT_STATE,
  COMMON_RESPONSE_CODES,
  generateHeaders,
  jsonResTransfer,
  transferReqLanguage,
  VELTA_APP_VERSION,
} from '../clientHeaders';
export {
  buildOssCdnUrl,
  buildOssSignedPutUrl,
  buildSimpleOssObjectKey,
  buildVeltaAttachmentObjectKey,
  normalizeOssEtag,
  type OssMapping,
  type OssToken,
  resolveOssMimeExtension,
  VELTA_ATTACHMENT_OSS_MAPPING_KEY,
} from '@/attachments/objectStorage';
export {
  BROWSER_VOICE_WS_PROXY_PATH,
  VOICE_ASR_WS_PATH,
  VOICE_INPUT_WS_PATH,
  VoiceAsrWsSession,
} from '@/composer/voice/voiceSocket';
export { NotificationEventsClient, type NotificationEventsClientDeps } from '@/notifications/NotificationEventsClient';
export {
  createBrowserNotificationSocket,
  type NotificationSocket,
  type NotificationSocketHandlers,
} from '@/notifications/notificationSocket';
export { copyToClipboard } from '../utils/copyToClipboard';

// The clients and utilities beside the app, and with them all validators.
export * from '@/legacy-services';
