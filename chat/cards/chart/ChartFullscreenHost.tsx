import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { onBackPress } from '@/platform/backButton';
import { absoluteFillObject } from '@/service/utils/absoluteFillObject';
import { WindowShield } from '@/shell/ui-kit/PressShield';

/** The card brings the sheet along, so the start carries none of its code. */
interface HostedSheet {
  sheet: ReactNode;
  onClose: () => void;
}

type ShowInHost = (hosted: HostedSheet | undefined) => void;

let mountedHost: ShowInHost | undefined;

/** Nothing while no host is mounted. */
export const chartHost = () => mountedHost;

function fillSlot(show: ShowInHost) {
  mountedHost = show;
  return () => {
    if (mountedHost === show) mountedHost = undefined;
  };
}

/** Shows one chart above all screens. */
export function ChartFullscreenHost() {
  const [hosted, setHosted] = useState<HostedSheet>();
  useEffect(() => fillSlot(setHosted), []);
  return hosted ? <SheetLayer {...hosted} /> : null;
}

function SheetLayer({ sheet, onClose }: HostedSheet) {
  const closeOnBack = useEffectEvent(() => {
    onClose();
    return true;
  });
  useEffect(() => onBackPress(() => closeOnBack()), []);
  return (
    <View style={styles.layer}>
      {sheet}
      <WindowShield />
    </View>
  );
}

const styles = StyleSheet.create({ layer: { ...absoluteFillObject, zIndex: 1000, elevation: 1000 } });
