import { useEffect } from 'react';
import { Modal } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';

import { ToastLayer } from '@/service/toast/ToastLayer';
import { MODAL_SUPPORTED_ORIENTATIONS } from '@/shell/ui-kit/Modal';

import { chartHost } from '../ChartFullscreenHost';
import { dismissChartTooltipsOnTouchStart } from '../tooltips';
import { type ChartFullscreenProps, ChartSheet } from './ChartSheet';

/** The sheet is open for as long as this is mounted: in the host or, where there is none, in a window of its own. */
export function ChartFullscreen(props: ChartFullscreenProps) {
  const { onClose } = props;
  const sheet = <ChartSheet {...props} />;
  const showInHost = chartHost();
  useEffect(() => showInHost?.({ sheet, onClose }));
  useEffect(() => () => showInHost?.(undefined), [showInHost]);
  if (showInHost) return null;

  return (
    <Modal
      visible
      transparent
      animationType="none"
      statusBarTranslucent
      navigationBarTranslucent
      supportedOrientations={MODAL_SUPPORTED_ORIENTATIONS}
      onRequestClose={() => onClose()}
    >
      <GestureHandlerRootView style={{ flex: 1 }} onStartShouldSetResponderCapture={dismissChartTooltipsOnTouchStart}>
        {sheet}
      </GestureHandlerRootView>
      <ToastLayer />
    </Modal>
  );
}
