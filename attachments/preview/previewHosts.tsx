import { type ReactNode, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';

import { keyboard } from '@/platform/keyboard';
import { absoluteFillObject } from '@/service/utils/absoluteFillObject';
import { useAuthStore } from '@/session/authStore';
import { WindowShield } from '@/shell/ui-kit/PressShield';
import { useCloseOnBack } from '@/shell/ui-kit/useCloseOnBack';
import { viewOnDemand } from '@/shell/ui-kit/useLoadedView';

import {
  closeNativeDocumentPreview,
  closeNativeImageLightbox,
  PREVIEW_LOG,
  setNativeAttachmentPdfOpener,
  useNativeDocumentPreviewItem,
  useNativeImageLightboxUri,
} from '../previews';

const Lightbox = viewOnDemand(async () => (await import('./AttachmentImageLightbox')).AttachmentImageLightbox);
const DocumentPreview = viewOnDemand(
  async () => (await import('./AttachmentDocumentPreview')).AttachmentDocumentPreview,
);

function TopLayer({ onClose, children }: { onClose: () => void; children: ReactNode }) {
  useCloseOnBack(true, onClose);
  // A draft can be opened while the keyboard is up, which would cover the preview.
  useEffect(() => keyboard.dismiss(), []);
  // What one person has opened must not stay on screen for the next.
  useEffect(() => onPersonChange(onClose), [onClose]);
  return (
    <View style={styles.layer}>
      {children}
      <WindowShield />
    </View>
  );
}

const onPersonChange = (listener: () => void) =>
  useAuthStore.subscribe((now, before) => {
    if (now.userId !== before.userId) listener();
  });

/** Shows the opened picture above all screens. */
export function NativeImageLightboxHost() {
  const address = useNativeImageLightboxUri();
  if (!address) return null;
  return (
    <TopLayer onClose={closeNativeImageLightbox}>
      <Lightbox src={address} onClose={closeNativeImageLightbox} />
    </TopLayer>
  );
}

export const ChatAttachLightbox = () => <NativeImageLightboxHost />;

/** Shows the opened document above all screens. */
export function NativeDocumentPreviewHost() {
  const item = useNativeDocumentPreviewItem();
  if (!item) return null;
  return (
    <TopLayer onClose={closeNativeDocumentPreview}>
      <DocumentPreview item={item} onClose={closeNativeDocumentPreview} />
    </TopLayer>
  );
}

export const NativeTextPreviewHost = NativeDocumentPreviewHost;

/** Lets other apps of the phone show documents. */
export function installNativeAttachmentPreview() {
  setNativeAttachmentPdfOpener(async (item) => (await import('./documentOpener')).openDocumentInOtherApp(item));
  console.log(PREVIEW_LOG, 'install()');
}

const styles = StyleSheet.create({ layer: { ...absoluteFillObject, zIndex: 9999, elevation: 9999 } });
