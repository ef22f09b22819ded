/** Kind of a sign-in identity. */
export enum CaptchaType {
  phone = 1,
  email = 2,
}

export enum RegisterType {
  web = 1,
}

export enum LoginType {
  web = 3,
}

export enum CaptchaChannel {
  ALI_CLOUD = 'ALI_CLOUD',
  GOOGLE = 'GOOGLE',
}

export enum OauthProvider {
  GOOGLE = 'GOOGLE',
  APPLE = 'APPLE',
}

export enum BotRole {
  USER = 'user',
  ASSISTANT = 'assistant',
}

export enum BotMessageBlockStatus {
  FINAL = 'final',
  PENDING = 'pending',
  RUNNING = 'running',
  ABORTED = 'aborted',
}

/** Feedback on an answer; the empty text takes it back. */
export enum LikeOrDislikeType {
  POSITIVE = 'positive',
  NEGATIVE = 'negative',
  RESET = '',
}

export enum ConfigurationQuestionType {
  VELTA_PRO = 1,
  VELTA_ONBOARDING = 2,
  VELTA_KNOW_USER = 20,
}

export enum VerifyTokenType {
  oneKeyLogin = 1,
  weixinMiniProgram = 2,
}

export enum SupplementPasswordType {
  verifyCode = 3,
  thirdParty = 4,
}

export enum LoginTypeEnum {
  phonePassword = 1,
  emailPassword = 2,
  validateCode = 3,
}

/** In UTF-16 code units. */
export const CHAT_TITLE_MAX_LENGTH = 500;
