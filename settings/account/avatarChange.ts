import { launchImageLibraryAsync, requestMediaLibraryPermissionsAsync } from 'expo-image-picker';
import { router, useIsFocused } from 'expo-router';
import { useEffect } from 'react';

import { trackAvatarChangeResult } from '@/analytics/trackers';
import { mapAvatarFileFormat } from '@/analytics/valueMappers';
import { keepCopies } from '@/attachments/deviceCopies';
import { watchPerson } from '@/attachments/drafts';
import { useOSSUpload } from '@/attachments/useOSSUpload';
import { appTranslator } from '@/i18n/translator';
import { showGlobalToast } from '@/service/toast/globalToast';
import { isRecord, replyCode } from '@/service/utils/unknownValues';
import { useAuthStore } from '@/session/authStore';
import { normalizeUserProfile, saveProfile, useUserProfileStore } from '@/session/profileStore';

import { useAvatarCropStore } from './avatarCropStore';

type Upload = ReturnType<typeof useOSSUpload>['upload'];

const tell = (key: string) => showGlobalToast(appTranslator.t(key, { ns: 'profile' }));

/** Lets the person choose a picture, and opens the crop screen with it. */
export async function pickAvatar() {
  try {
    const { status } = await requestMediaLibraryPermissionsAsync();
    if (status !== 'granted') return tell('velta_settings_avatar_permission_denied');
    const isStillHere = watchPerson();
    const { assets } = await launchImageLibraryAsync({
      mediaTypes: ['images'],
      allowsEditing: false,
      quality: 1,
      selectionLimit: 1,
      legacy: true,
    });
    const [picked] = await keepCopies(assets, isStillHere);
    if (!picked) return;
    if (!picked.uri) return tell('velta_settings_avatar_pick_failed');
    router.push({ pathname: '/(settings)/crop-avatar', params: { uri: picked.uri } });
  } catch (error) {
    console.error('[AvatarPicker] error:', error);
    tell('velta_settings_avatar_pick_failed');
  }
}

async function saveAvatar(uri: string, upload: Upload, isSameUser: () => boolean) {
  const { url } = await upload({ uri, type: 'image/jpeg' }, isSameUser);
  if (!isSameUser()) return;
  console.log('[Account] OSS CDN URL:', url);
  const reply = await saveProfile({ avatar: url });
  if (!isSameUser()) return;
  const code = replyCode(reply?.code);
  if (code !== 0 && code !== 200) throw new Error(reply?.message || '更新头像失败');
  const { setProfile, refresh } = useUserProfileStore.getState();
  if (isRecord(reply.data)) setProfile(normalizeUserProfile(reply.data));
  else await refresh(useAuthStore.getState().userId);
}

/** Runs to its end also after the screen has closed, but never for another person than the one who chose the picture. */
async function uploadWaitingAvatar(upload: Upload) {
  const { croppedUri, uploading, setCroppedUri } = useAvatarCropStore.getState();
  if (!croppedUri || uploading) return;
  useAvatarCropStore.setState({ uploading: true });
  const { userId } = useAuthStore.getState();
  const isSameUser = () => useAuthStore.getState().userId === userId;
  const file_format = mapAvatarFileFormat(croppedUri);
  try {
    await saveAvatar(croppedUri, upload, isSameUser);
    if (!isSameUser()) return;
    trackAvatarChangeResult({ is_success: true, file_format });
    tell('velta_settings_avatar_upload_success');
  } catch (error) {
    if (!isSameUser()) return;
    console.error('[Account] avatar upload failed:', error);
    trackAvatarChangeResult({ is_success: false, file_format, fail_reason: 'load_error' });
    tell('velta_settings_avatar_upload_failed');
  } finally {
    if (isSameUser()) setCroppedUri(null);
  }
}

/** Uploads what the crop screen has left, once this screen has the focus. True while that runs. */
export function useAvatarUpload(): boolean {
  const { upload } = useOSSUpload('avatar');
  const focused = useIsFocused();
  const { croppedUri, uploading } = useAvatarCropStore();
  useEffect(() => {
    if (focused && croppedUri && !uploading) void uploadWaitingAvatar(upload);
  }, [focused, croppedUri, uploading, upload]);
  return uploading;
}
