export { BottomSheetFlatList, BottomSheetScrollView, BottomSheetSectionList } from '@gorhom/bottom-sheet';

export { BottomSheetTextInput } from '@/platform/sheetTextInput';
export { ToastProvider, useToast } from '@/service/toast/ToastProvider';

export { BottomSheet, type BottomSheetRef } from './BottomSheet';
export { Modal, MODAL_SUPPORTED_ORIENTATIONS } from './Modal';
