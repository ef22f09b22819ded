import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { ActivityIndicator, Pressable, ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';

import { localAddress } from '@/platform/localAddress';
import { patientFetch } from '@/service/utils/patientFetch';
import { CloseIcon, lineIcon } from '@/shell/ui-kit/icons';

import { withStagedCopy } from '../deviceCopies';
import { type AttachmentPreviewItem, openNativePdfExternally } from '../previews';
import { formatAttachmentSize, getAttachmentPreviewKind, isSafeAttachmentPreviewUrl } from '../rules';
import { Backdrop } from './Backdrop';

const LONGEST_TEXT = 400_000;
/** The window has gone before the other app comes to the front. */
const LEAVE_DELAY_MS = 80;
const INK = 'rgba(16,18,24,0.88)';
const MUTED_INK = 'rgba(16,18,24,0.55)';

const OpenExternalIcon = lineIcon('M11 5H7a2 2 0 0 0-2 2v10a2 2 0 0 0 2 2h10a2 2 0 0 0 2-2v-4M15 4h5v5M20 4l-9 9');

interface PreviewProps {
  item: AttachmentPreviewItem;
  onClose: () => void;
}

/** Shows a text file in a window; a PDF goes to another app. */
export function AttachmentDocumentPreview({
  item,
  onClose,
}: Pick<PreviewProps, 'onClose'> & { item: AttachmentPreviewItem | null | undefined }) {
  if (!item || !isSafeAttachmentPreviewUrl(item.url)) return null;
  const kind = item.kind ?? getAttachmentPreviewKind(item.mimeType, item.displayName);
  const Preview = kind === 'pdf' ? PdfHandOver : TextWindow;
  return <Preview key={item.url} item={item} onClose={onClose} />;
}

function PdfHandOver({ item, onClose }: PreviewProps) {
  const handOver = useEffectEvent(() => openNativePdfExternally(item));
  const close = useEffectEvent(onClose);
  useEffect(() => {
    let isShown = true;
    void handOver().then(() => isShown && close());
    return () => {
      isShown = false;
    };
  }, []);
  return null;
}

async function loadText(url: string): Promise<string> {
  // `fetch` reads no content addresses.
  if (url.startsWith('content:')) return withStagedCopy(url, loadText);
  const reply = await patientFetch(localAddress(url));
  if (reply.status < 200 || reply.status > 299) throw new Error(`the file answers with status ${reply.status}`);
  const text = await reply.text();
  return text.length > LONGEST_TEXT ? `${text.slice(0, LONGEST_TEXT)}\n\n…（内容过长，已截断预览）` : text;
}

function TextWindow({ item, onClose }: PreviewProps) {
  const { displayName, size = 0, url } = item;
  const { width, height } = useWindowDimensions();

  function openWithSystem() {
    onClose();
    setTimeout(() => void openNativePdfExternally(item), LEAVE_DELAY_MS);
  }

  return (
    <View
      role="dialog"
      aria-modal
      aria-label={displayName}
      accessibilityViewIsModal
      style={[StyleSheet.absoluteFill, styles.centred]}
    >
      <Backdrop label="关闭预览" onPress={onClose} />
      <View style={[styles.sheet, { width: Math.min(920, width - 24), height: Math.min(0.88 * height, 880) }]}>
        <View style={styles.header}>
          <View style={styles.titles}>
            <Text numberOfLines={1} style={styles.name}>
              {displayName}
            </Text>
            {size > 0 && <Text style={styles.size}>{formatAttachmentSize(size)}</Text>}
          </View>
          <HeaderButton label="系统打开" onPress={openWithSystem}>
            <OpenExternalIcon color={INK} size={18} />
          </HeaderButton>
          <HeaderButton label="关闭" onPress={onClose}>
            <CloseIcon color={INK} size={18} />
          </HeaderButton>
        </View>
        <FileText url={url} onOpenWithSystem={openWithSystem} />
      </View>
    </View>
  );
}

const HeaderButton = ({ label, onPress, children }: { label: string; onPress: () => void; children: ReactNode }) => (
  <Pressable
    role="button"
    accessibilityLabel={label}
    hitSlop={12}
    onPress={onPress}
    className="active:opacity-60"
    style={[styles.headerButton, styles.centred]}
  >
    {children}
  </Pressable>
);

/** Mounted anew for each address, so the late text of an earlier one reaches nobody. */
function FileText({ url, onOpenWithSystem }: { url: string; onOpenWithSystem: () => void }) {
  const [content, setContent] = useState<{ text: string } | 'loading' | 'failed'>('loading');
  useEffect(() => {
    loadText(url).then(
      (text) => setContent({ text }),
      () => setContent('failed'),
    );
  }, [url]);

  if (content === 'loading') return <ActivityIndicator color={MUTED_INK} style={styles.body} />;
  if (content === 'failed') {
    return (
      <View style={[styles.body, styles.centred]}>
        <Text style={styles.error}>无法加载文本预览</Text>
        <Pressable role="button" onPress={onOpenWithSystem} className="active:opacity-70" style={styles.action}>
          <Text style={styles.actionLabel}>用系统打开</Text>
        </Pressable>
      </View>
    );
  }
  return (
    <ScrollView style={styles.body} contentContainerStyle={styles.page}>
      <Text selectable className="font-mono" style={styles.text}>
        {content.text}
      </Text>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  centred: { alignItems: 'center', justifyContent: 'center' },
  sheet: { overflow: 'hidden', borderRadius: 20, backgroundColor: '#FFFFFF' },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 12,
    paddingHorizontal: 16,
    borderBottomWidth: 1,
    borderBottomColor: 'rgba(16,18,24,0.07)',
  },
  titles: { flex: 1, gap: 2 },
  name: { fontSize: 15, fontWeight: '600', color: INK },
  size: { fontSize: 12, color: MUTED_INK },
  headerButton: { width: 36, height: 36, borderRadius: 18, backgroundColor: 'rgba(16,18,24,0.05)' },
  body: { flex: 1 },
  page: { padding: 16 },
  text: { fontSize: 13, lineHeight: 20, color: INK },
  error: { fontSize: 14, color: MUTED_INK },
  action: { marginTop: 16, paddingVertical: 11, paddingHorizontal: 20, borderRadius: 22, backgroundColor: INK },
  actionLabel: { fontSize: 14, fontWeight: '600', color: '#FFFFFF' },
});
