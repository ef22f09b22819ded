import { Pressable, StyleSheet, Text, View } from 'react-native';

import type { ChatAttachments } from '../attachComposer';
import { ATTACH_UI } from '../attachUi';
import { openNativeAttachmentPreview } from '../previews';
import { canPreviewAttachment, formatAttachmentSize } from '../rules';
import {
  CARD_RADIUS,
  type DraftCardProps,
  FAILED_CARD,
  MUTED_INK,
  percentOf,
  previewAddressOf,
  RemoveButton,
} from './draftCardParts';
import { FileOptionIcon, RetryIcon } from './glyphs';

const { failRed, fileCardWidth, thumbSize } = ATTACH_UI;
const LIGHT = { fill: 'rgba(255,255,255,0.96)', ink: 'rgba(16,18,24,0.88)', muted: MUTED_INK };
const DARK = { fill: 'rgba(58,58,60,0.96)', ink: 'rgba(255,255,255,0.9)', muted: 'rgba(255,255,255,0.55)' };

interface FileDraftCardProps extends DraftCardProps {
  attach: DraftCardProps['attach'] & Pick<ChatAttachments, 'labels'>;
  isDark?: boolean;
}

export function FileDraftCard({ draft, attach, isDark = false }: FileDraftCardProps) {
  const { localId, status, displayName, mimeType, size } = draft;
  const { fill, ink, muted } = isDark ? DARK : LIGHT;
  const url = previewAddressOf(draft);
  const hasFailed = status === 'failed';

  const content = (
    <>
      <View style={[styles.iconTile, hasFailed && styles.failedIconTile]}>
        <FileOptionIcon color={hasFailed ? failRed : muted} size={19} />
      </View>
      <View style={styles.lines}>
        <Text numberOfLines={1} allowFontScaling={false} style={[styles.name, { color: ink }]}>
          {displayName}
        </Text>
        {hasFailed ? (
          <RetryButton label={attach.labels.uploadFailed} onPress={() => void attach.retryDraft(localId)} />
        ) : (
          <Text allowFontScaling={false} style={[styles.detail, { color: muted }]}>
            {status === 'uploading' ? percentOf(draft) : size > 0 && formatAttachmentSize(size)}
          </Text>
        )}
      </View>
    </>
  );

  return (
    <View style={[styles.card, hasFailed ? FAILED_CARD : { backgroundColor: fill }]}>
      <View style={styles.sheen} />
      {!hasFailed && canPreviewAttachment(mimeType, displayName, url) ? (
        <Pressable
          role="button"
          accessibilityLabel={`预览 ${displayName}`}
          onPress={() => void openNativeAttachmentPreview({ url, displayName, mimeType, size })}
          style={styles.content}
        >
          {content}
        </Pressable>
      ) : (
        // A disabled button would hide the retry inside it from a screen reader.
        <View style={styles.content}>{content}</View>
      )}
      <RemoveButton label="移除文件" onPress={() => attach.removeDraft(localId)} />
    </View>
  );
}

const RetryButton = ({ label, onPress }: { label: string; onPress: () => void }) => (
  <Pressable role="button" accessibilityLabel="重新上传文件" hitSlop={6} onPress={onPress} style={styles.retry}>
    <RetryIcon color={failRed} size={12} />
    <Text allowFontScaling={false} style={styles.retryLabel}>
      {label}
    </Text>
  </Pressable>
);

const styles = StyleSheet.create({
  card: {
    width: fileCardWidth,
    height: thumbSize,
    borderRadius: CARD_RADIUS,
    borderWidth: 1,
    borderColor: 'rgba(16,18,24,0.07)',
    boxShadow: '0 1px 0 1px rgba(16,18,24,0.012), 0 2px 0 2px rgba(16,18,24,0.008)',
  },
  sheen: { position: 'absolute', top: 0, right: 16, left: 16, height: 1, backgroundColor: '#FFFFFF' },
  content: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 10, paddingLeft: 14, paddingRight: 16 },
  iconTile: {
    width: 36,
    height: 36,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    backgroundColor: 'rgba(16,18,24,0.05)',
  },
  failedIconTile: { backgroundColor: 'rgba(207,52,52,0.1)' },
  lines: { flex: 1, gap: 4 },
  name: { maxWidth: 126, fontSize: 12, fontWeight: '600' },
  detail: { fontSize: 10.5, fontWeight: '500' },
  retry: { flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start', gap: 5 },
  retryLabel: { fontSize: 10.5, fontWeight: '700', color: failRed },
});
