import { QuintaraDialog, type QuintaraDialogProps } from './QuintaraDialog';

type QuintaraConfirmModalProps = Omit<QuintaraDialogProps, 'header' | 'radius' | 'onCancel'>;

/** Asks for a confirmation in the look of the link dialogs, without their logos. */
export const QuintaraConfirmModal = (props: QuintaraConfirmModalProps) => <QuintaraDialog {...props} radius={18} />;
