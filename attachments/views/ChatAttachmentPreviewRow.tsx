import { ScrollView, StyleSheet } from 'react-native';

import type { AttachViewProps } from '../attachComposer';
import { isImageMime } from '../rules';
import { FileDraftCard } from './FileDraftCard';
import { ImageDraftCard } from './ImageDraftCard';

/** The composer's drafts, above its text field. */
export function ChatAttachmentPreviewRow({ attach, isDark = false }: AttachViewProps) {
  if (attach.drafts.length === 0) return null;
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      style={styles.row}
      contentContainerStyle={styles.cards}
    >
      {attach.drafts.map((draft) =>
        isImageMime(draft.mimeType) ? (
          <ImageDraftCard key={draft.localId} draft={draft} attach={attach} />
        ) : (
          <FileDraftCard key={draft.localId} draft={draft} attach={attach} isDark={isDark} />
        ),
      )}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  row: { flexGrow: 0, marginBottom: 12 },
  // The padding keeps the remove buttons in view, which reach beyond their cards.
  cards: { alignItems: 'flex-start', gap: 9, paddingTop: 8, paddingRight: 10, paddingBottom: 7, paddingLeft: 2 },
});
