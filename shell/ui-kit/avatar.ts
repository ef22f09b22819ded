import { buildSetting } from '@/service/buildSettings';
import { generateAvatar } from '@/service/utils/avatar';

export interface UserAvatarDisplay {
  imageUri?: string;
  initial: string;
  backgroundColor: string;
  /** No picture: the initial stands in its place. */
  useGenerated: boolean;
}

export interface AvatarProfile {
  userId?: string | number | null;
  nickname?: string | null;
  avatar?: string | null;
  avatarUrl?: string | null;
  headImg?: string | null;
  headPortrait?: string | null;
}

const NAME_OF_THE_NAMELESS = 'Razeda';

/** Where avatar pictures without an address of their own are served. */
export const AVATAR_CDN_BASE_URL = (buildSetting('avatarCdnUrl') || 'https://avatars.velta.invalid').replace(
  /\/+$/,
  '',
);

/** Older records lost a slash, or hold only the path on the picture server. */
function normalizeAvatarAddress(raw: string): string | undefined {
  if (!raw) return undefined;
  const address = raw.replace(/^https:\/(?!\/)/, 'https://').replace(/^http:\/(?!\/)/, 'http://');
  if (/^https?:\/\//.test(address)) return address;
  if (address.startsWith('//')) return `https:${address}`;
  return `${AVATAR_CDN_BASE_URL}/${address.replace(/^\//, '')}`;
}

export function resolveUserAvatarDisplay(
  profile?: AvatarProfile | null,
  userId?: string | number | null,
): UserAvatarDisplay {
  const name = profile?.nickname?.trim() || NAME_OF_THE_NAMELESS;
  const { avatarStr, avatarColor } = generateAvatar(name, String(profile?.userId ?? userId ?? ''));
  const pictures = [profile?.avatar, profile?.avatarUrl, profile?.headImg, profile?.headPortrait];
  const raw = pictures.find((picture) => typeof picture === 'string' && picture !== '');
  const imageUri = normalizeAvatarAddress(raw?.trim() ?? '');
  return { imageUri, initial: avatarStr, backgroundColor: avatarColor, useGenerated: !imageUri };
}

/** Phone identities are the dial code, filled up to four digits with zeros, and the national number. */
export function formatDisplayPhone<T extends string | null | undefined>(phone: T): T | string {
  const digits = phone?.replace(/\D/g, '') ?? '';
  if (digits.length <= 4) return phone;
  return `+(${digits.slice(0, 4).replace(/^0+/, '')}) ${digits.slice(4)}`;
}
