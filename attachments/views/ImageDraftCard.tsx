import { Image } from 'expo-image';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { ATTACH_UI } from '../attachUi';
import { openNativeImageLightbox } from '../previews';
import { isSafeAttachmentPreviewUrl } from '../rules';
import {
  CARD_RADIUS,
  type DraftCardProps,
  FAILED_CARD,
  percentOf,
  previewAddressOf,
  RemoveButton,
} from './draftCardParts';
import { RetryIcon } from './glyphs';

export function ImageDraftCard({ draft, attach }: DraftCardProps) {
  const address = previewAddressOf(draft);
  const hasPicture = isSafeAttachmentPreviewUrl(address);
  return (
    <View style={styles.card}>
      {draft.status === 'failed' ? (
        <Pressable
          role="button"
          accessibilityLabel="重新上传图片"
          hitSlop={4}
          onPress={() => void attach.retryDraft(draft.localId)}
          style={[styles.tile, styles.centred, FAILED_CARD]}
        >
          <RetryIcon color={ATTACH_UI.failRed} />
        </Pressable>
      ) : (
        <Pressable
          role="button"
          accessibilityLabel="查看图片"
          onPress={() => hasPicture && openNativeImageLightbox(address)}
          style={styles.tile}
        >
          {hasPicture && (
            <Image source={{ uri: address }} accessibilityLabel="" contentFit="cover" style={StyleSheet.absoluteFill} />
          )}
          {draft.status === 'uploading' && <UploadCover percent={percentOf(draft)} />}
        </Pressable>
      )}
      <RemoveButton label="移除图片" onPress={() => attach.removeDraft(draft.localId)} />
    </View>
  );
}

const UploadCover = ({ percent }: { percent: `${number}%` }) => (
  <View style={[StyleSheet.absoluteFill, styles.centred, styles.cover]}>
    <Text allowFontScaling={false} style={styles.percent}>
      {percent}
    </Text>
    <View style={styles.track}>
      <View style={[styles.fill, { width: percent }]} />
    </View>
  </View>
);

const styles = StyleSheet.create({
  card: { width: ATTACH_UI.thumbSize, height: ATTACH_UI.thumbSize },
  tile: {
    flex: 1,
    overflow: 'hidden',
    borderRadius: CARD_RADIUS,
    borderWidth: 1,
    borderColor: '#FFFFFF',
    backgroundColor: 'rgba(16,18,24,0.05)',
  },
  centred: { alignItems: 'center', justifyContent: 'center' },
  cover: { gap: 7, backgroundColor: 'rgba(244,245,248,0.9)', pointerEvents: 'none' },
  percent: { fontSize: 11, fontWeight: '700', color: 'rgba(16,18,24,0.72)' },
  track: { width: 42, height: 4, overflow: 'hidden', borderRadius: 2, backgroundColor: 'rgba(16,18,24,0.1)' },
  fill: { height: 4, borderRadius: 2, backgroundColor: ATTACH_UI.progressBlue },
});
