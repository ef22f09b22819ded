import { Image } from 'expo-image';
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Line } from 'react-native-svg';

import { useTranslation } from '@/i18n/useTranslation';
import { LineIcon } from '@/shell/ui-kit/icons';
import {
  createCachedRemoteImageSource,
  REMOTE_IMAGE_CACHE_POLICY,
  REMOTE_IMAGE_TRANSITION_MS,
} from '@/shell/ui-kit/remoteImages';

import { QUINTARA_BRAND_LOGO_URI } from '../brandLogo';
import { quintaraBindTokens as tokens } from './bindTokens';

export const CHAIN_LINK_PATH = 'M9 7H7a5 5 0 0 0 0 10h2M15 7h2a5 5 0 0 1 0 10h-2M8 12h8';

const DASH_OVERHANG = 6;
const DASH_WIDTH = tokens.linkWidth + 2 * DASH_OVERHANG;

const Brand = ({ name, children }: { name: string; children: ReactNode }) => (
  <View aria-hidden style={styles.brand}>
    <View style={styles.tile}>{children}</View>
    <Text className="font-geist-semibold" style={styles.name}>
      {name}
    </Text>
  </View>
);

const Link = () => (
  <View aria-hidden style={styles.link}>
    <View style={styles.dashes}>
      <Svg width={DASH_WIDTH} height={1}>
        <Line x1={0} x2={DASH_WIDTH} y1={0.5} y2={0.5} stroke={tokens.linkDashColor} strokeDasharray="3 3" />
      </Svg>
    </View>
    <View style={styles.badge}>
      <LineIcon
        d={CHAIN_LINK_PATH}
        size={tokens.linkIconBox - 2 * tokens.linkIconPad}
        color={tokens.linkColor}
        strokeWidth={2}
      />
    </View>
  </View>
);

/** The logos of the app and of the brokerage, joined by a link. */
export function QuintaraBindConnectionHeader() {
  const { t } = useTranslation('velta-auth');
  return (
    <View accessible role="img" aria-label={t('velta-oauth-bind-brand-aria')} style={styles.row}>
      <Brand name="Velta">
        <Image
          accessibilityLabel=""
          source={require('@/src/assets/splash-icon.png')}
          contentFit="contain"
          style={styles.appLogo}
        />
      </Brand>
      <Link />
      <Brand name="Quintara">
        <Image
          accessibilityLabel=""
          source={createCachedRemoteImageSource(QUINTARA_BRAND_LOGO_URI)}
          cachePolicy={REMOTE_IMAGE_CACHE_POLICY}
          recyclingKey={QUINTARA_BRAND_LOGO_URI}
          transition={REMOTE_IMAGE_TRANSITION_MS}
          contentFit="contain"
          style={styles.brokerLogo}
        />
      </Brand>
    </View>
  );
}

const centred = { alignItems: 'center', justifyContent: 'center' } as const;

const styles = StyleSheet.create({
  row: { ...centred, flexDirection: 'row', gap: tokens.connectionGap, marginBottom: tokens.connectionMarginBottom },
  brand: { alignItems: 'center', gap: tokens.brandGap },
  tile: {
    ...centred,
    width: tokens.modalLogoBox,
    height: tokens.modalLogoBox,
    borderRadius: tokens.modalLogoRadius,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: 'rgba(0,0,0,0.06)',
    backgroundColor: '#FFFFFF',
    boxShadow: '0px 6px 16px rgba(0,0,0,0.07)',
  },
  name: { fontSize: tokens.brandNameSize, lineHeight: tokens.brandNameLineHeight, color: tokens.brandNameColor },
  appLogo: { width: tokens.modalVeltaLogoSize, height: tokens.modalVeltaLogoSize },
  brokerLogo: { width: tokens.modalLogoImgW, height: tokens.modalLogoImgH },
  link: { ...centred, width: tokens.linkWidth, height: tokens.linkHeight, marginTop: tokens.linkMarginTop },
  dashes: { position: 'absolute', left: -DASH_OVERHANG, top: tokens.linkHeight / 2 },
  badge: {
    ...centred,
    width: tokens.linkIconBox,
    height: tokens.linkIconBox,
    borderRadius: tokens.linkIconBox / 2,
    backgroundColor: tokens.linkIconBg,
  },
});
