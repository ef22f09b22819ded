export const isSupportShare = () => typeof window !== 'undefined' && Boolean(window.navigator?.share);

/** False without a share sheet. A share that fails or is cancelled rejects with false. */
export async function nativeShare(title: string, text: string, url: string): Promise<boolean> {
  if (!isSupportShare()) return false;
  try {
    await window.navigator.share({ title, text, url });
  } catch (error) {
    console.error('分享失败', error);
    return Promise.reject(false);
  }
  console.log('分享成功');
  return true;
}
