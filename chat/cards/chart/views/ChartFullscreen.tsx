import { useEffect, useEffectEvent, useState } from 'react';
import { Modal, StyleSheet, View } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';

import { onBackPress } from '@/platform/backButton';
import { absoluteFillObject } from '@/service/utils/absoluteFillObject';
import { MODAL_SUPPORTED_ORIENTATIONS } from '@/shell/ui-kit/Modal';

import { type ChartFullscreenProps, ChartSheet } from './ChartSheet';
import { dismissChartTooltipsOnTouchStart } from './tooltips';

type ShowInHost = (props: ChartFullscreenProps | undefined) => void;

let showInHost: ShowInHost | undefined;

function fillHostSlot(show: ShowInHost) {
  showInHost = show;
  return () => {
    if (showInHost === show) showInHost = undefined;
  };
}

/** Shows one chart above all screens. */
export function ChartFullscreenHost() {
  const [shown, setShown] = useState<ChartFullscreenProps>();
  useEffect(() => fillHostSlot(setShown), []);
  return shown ? <HostedSheet {...shown} /> : null;
}

function HostedSheet(props: ChartFullscreenProps) {
  const close = useEffectEvent(() => props.onClose());
  useEffect(
    () =>
      onBackPress(() => {
        close();
        return true;
      }),
    [],
  );
  return (
    <View style={styles.layer}>
      <ChartSheet {...props} />
    </View>
  );
}

/** The sheet is open for as long as this is mounted: in the host or, where there is none, in a window of its own. */
export function ChartFullscreen(props: ChartFullscreenProps) {
  const show = showInHost;
  useEffect(() => show?.(props));
  useEffect(() => () => show?.(undefined), [show]);
  if (show) return null;

  return (
    <Modal
      visible
      transparent
      animationType="none"
      statusBarTranslucent
      navigationBarTranslucent
      supportedOrientations={MODAL_SUPPORTED_ORIENTATIONS}
      onRequestClose={() => props.onClose()}
    >
      <GestureHandlerRootView style={{ flex: 1 }} onStartShouldSetResponderCapture={dismissChartTooltipsOnTouchStart}>
        <ChartSheet {...props} />
      </GestureHandlerRootView>
    </Modal>
  );
}

const styles = StyleSheet.create({ layer: { ...absoluteFillObject, zIndex: 1000, elevation: 1000 } });
