/*
 * Lets the user change a chat's title in a modal window. The outer component decides when a fresh
 * form is due and gives it a new key; the form holds the edited text, then focuses the field and
 * selects the old title once the window has settled. Saving or pressing "done" hands the text to
 * the caller, which also has to close the window, as nothing here changes visible.
 */
import { useEffect, useRef, useState } from 'react';
import { Pressable, Text, TextInput, View } from 'react-native';

import { useTranslation } from '@/i18n/useTranslation';
import { CHAT_TITLE_MAX_LENGTH } from '@/service/api/enums';
import { runAfterInteractions } from '@/service/utils/runAfterInteractions';
import { Modal } from '@/shell/ui-kit/Modal';
import { getTextInputCaretColors } from '@/signin/tokens';

// A field that takes the focus while its window still moves loses the keyboard again.
const FOCUS_DELAY_MS = 280;
const SELECT_DELAY_MS = 80;
const TOP_RATIO = 0.36;

interface RenameFormProps {
  initialTitle: string;
  visible: boolean;
  onClose: () => void;
  onSubmit: (title: string) => void;
}

function RenameForm({ initialTitle, visible, onClose, onSubmit }: RenameFormProps) {
  const { t } = useTranslation('chat');
  const [title, setTitle] = useState(initialTitle);
  // Undefined leaves the selection to the field. A range is held just long enough to mark the old
  // title, so that typing replaces it.
  const [selection, setSelection] = useState<{ start: number; end: number }>();
  const field = useRef<TextInput>(null);

  useEffect(() => {
    if (!visible) return;
    // One variable is enough for both delays, because the second timer starts when the first has
    // fired.
    let timer: ReturnType<typeof setTimeout> | undefined;
    const selectAll = () => {
      // The browser's field knows only the property.
      field.current?.setSelection?.(0, initialTitle.length);
      setSelection({ start: 0, end: initialTitle.length });
    };
    // The order matters: interactions end, 280 ms pass, the field takes the focus, and 80 ms later
    // its text is selected.
    const focus = () => {
      field.current?.focus();
      timer = setTimeout(selectAll, SELECT_DELAY_MS);
    };
    const wait = runAfterInteractions(() => {
      timer = setTimeout(focus, FOCUS_DELAY_MS);
    });
    // Closing may fall into any of these waits. Without both calls, a late callback could focus
    // the field of a window that is already going away.
    return () => {
      wait.cancel();
      clearTimeout(timer);
    };
  }, [visible, initialTitle]);

  return (
    <View className="gap-4 rounded-[22px] bg-surface p-5">
      <Text role="heading" className="font-geist-semibold text-[17px] leading-[22px] text-ink">
        {t('historyRename')}
      </Text>
      <TextInput
        ref={field}
        accessibilityLabel={t('historyRenameInputAria')}
        value={title}
        onChangeText={(text) => {
          // Drops a range that is still held before the new text is drawn, or it would be applied
          // to text it was not meant for.
          setSelection(undefined);
          setTitle(text);
        }}
        selection={selection}
        // Held any longer, it would come back between two letters.
        onSelectionChange={() => setSelection(undefined)}
        maxLength={CHAT_TITLE_MAX_LENGTH}
        returnKeyType="done"
        onSubmitEditing={() => onSubmit(title)}
        showSoftInputOnFocus
        {...getTextInputCaretColors()}
        className="h-12 rounded-2xl border border-line-strong bg-page px-4 font-geist text-[16px] text-ink outline-none"
      />
      <View className="flex-row justify-end gap-2">
        <Pressable
          role="button"
          onPress={onClose}
          className="h-10 items-center justify-center rounded-full px-5 active:bg-sunken"
        >
          <Text className="font-geist-medium text-[15px] text-ink-soft">{t('historyRenameCancel')}</Text>
        </Pressable>
        <Pressable
          role="button"
          onPress={() => onSubmit(title)}
          className="h-10 items-center justify-center rounded-full bg-ink px-6 active:opacity-80"
        >
          <Text className="font-geist-semibold text-[15px] text-white">{t('historyRenameSave')}</Text>
        </Pressable>
      </View>
    </View>
  );
}

interface DrawerHistoryRenameModalProps {
  visible: boolean;
  initialTitle: string;
  onClose: () => void;
  /** Gets the text as it stands in the field. */
  onSubmit: (title: string) => void;
}

export function DrawerHistoryRenameModal({ visible, initialTitle, onClose, onSubmit }: DrawerHistoryRenameModalProps) {
  const { t } = useTranslation('chat');
  // Each opening starts a new form; the last one stays as it is while the window fades.
  const [form, setForm] = useState({ visible: false, initialTitle, number: 0 });
  // Setting state during render makes React start again before it draws the children, so no frame
  // shows the old form. The condition is false on the second pass, which ends the loop. Opening
  // "A" gives number 1, closing keeps 1, and opening "A" again gives 2, so an abandoned edit does
  // not come back. A title that changes while the window is closed is ignored until the next
  // opening.
  if (visible !== form.visible || (visible && initialTitle !== form.initialTitle)) {
    setForm(visible ? { visible, initialTitle, number: form.number + 1 } : { ...form, visible });
  }
  return (
    <Modal visible={visible} name={t('historyRename')} onClose={onClose} topRatio={TOP_RATIO}>
      <RenameForm
        key={form.number}
        visible={visible}
        initialTitle={form.initialTitle}
        onClose={onClose}
        onSubmit={onSubmit}
      />
    </Modal>
  );
}
