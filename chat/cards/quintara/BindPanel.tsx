import { Image } from 'expo-image';
import { LinearGradient } from 'expo-linear-gradient';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';

import { absoluteFillObject } from '@/service/utils/absoluteFillObject';
import { RadialGlow } from '@/shell/ui-kit/glass/RadialGlow';
import { lineIcon } from '@/shell/ui-kit/icons';

import { useChatCardClick } from '../tracking';
import type { QuintaraAccountCardProps } from './accountCardProps';

const ArrowRightIcon = lineIcon('M4 12h16M13 5l7 7-7 7', { size: 13, strokeWidth: 2.4 });

/** The offer to link an account. */
export function BindPanel({ brandLogoUri, labels, onPressBind, isLinking = false }: QuintaraAccountCardProps) {
  const reportClick = useChatCardClick();
  return (
    <View className="mt-1.5 mb-3.5 overflow-hidden rounded-[22px] bg-surface" style={styles.panel}>
      <UnboundSurface />
      <View className="gap-[13px] p-4">
        <View className="flex-row items-center gap-3">
          <View style={styles.logoTile}>
            {brandLogoUri ? (
              <Image source={{ uri: brandLogoUri }} accessibilityLabel="" contentFit="contain" style={styles.logo} />
            ) : null}
          </View>
          <View className="min-w-0 flex-1 gap-0.5">
            <Text numberOfLines={2} className="font-geist-bold" style={styles.title}>
              {labels.bindTitle}
            </Text>
            {labels.bindDescription ? (
              <Text numberOfLines={3} className="font-geist" style={styles.description}>
                {labels.bindDescription}
              </Text>
            ) : null}
          </View>
        </View>
        <Pressable
          role="button"
          aria-busy={isLinking}
          onPress={() => {
            reportClick('bind');
            onPressBind();
          }}
        >
          {({ pressed }) => (
            <View style={[styles.button, pressed && styles.buttonPressed]}>
              <View style={styles.buttonFill}>
                <LinearGradient colors={['#252731', '#111318']} style={absoluteFillObject} />
                <LinearGradient colors={['rgba(255,255,255,0.18)', 'rgba(255,255,255,0)']} style={styles.highlight} />
              </View>
              <Text className="shrink font-geist-bold text-[14.08px] text-white">{labels.bindAction}</Text>
              <View>
                {isLinking ? (
                  <ActivityIndicator size={14} color="#ffffff" />
                ) : (
                  <ArrowRightIcon size={14} color="#ffffff" />
                )}
              </View>
            </View>
          )}
        </Pressable>
        {labels.bindProvider ? (
          <Text className="font-geist" style={styles.provider}>
            {labels.bindProvider}
          </Text>
        ) : null}
      </View>
    </View>
  );
}

function UnboundSurface() {
  return (
    <View style={styles.surface}>
      <LinearGradient
        colors={['rgba(255,255,255,0.98)', 'rgba(248,245,255,0.92)', 'rgba(241,247,255,0.82)']}
        locations={[0, 0.54, 1]}
        start={{ x: 0.15, y: 0 }}
        end={{ x: 0.95, y: 1 }}
        style={absoluteFillObject}
      />
      <View style={styles.inset}>
        <RadialGlow cx="18%" cy="16%" r="30%" color="rgb(124,102,224)" opacity={0.13} />
        <LinearGradient
          colors={['rgba(255,255,255,0.66)', 'rgba(255,255,255,0)']}
          start={{ x: 0, y: 0 }}
          end={{ x: 1, y: 1 }}
          style={absoluteFillObject}
        />
      </View>
      <View style={styles.cornerGlow}>
        <RadialGlow cx="50%" cy="50%" r="50%" color="rgb(93,137,216)" opacity={0.16} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  panel: { borderWidth: 0.5, borderColor: 'rgba(224,225,236,0.9)', boxShadow: '0px 8px 22px rgba(40,36,80,0.07)' },
  surface: { ...absoluteFillObject, pointerEvents: 'none' },
  inset: { position: 'absolute', top: 1, right: 1, bottom: 1, left: 1, borderRadius: 21, overflow: 'hidden' },
  cornerGlow: { position: 'absolute', top: -46, right: -66, width: 198, height: 198, opacity: 0.9 },
  logoTile: {
    width: 42,
    height: 42,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 13,
    borderWidth: 1,
    borderColor: 'rgba(255,255,255,0.96)',
    backgroundColor: 'rgba(255,255,255,0.78)',
    boxShadow: '0px 4px 12px rgba(72,62,130,0.08)',
  },
  logo: { width: 27, height: 34 },
  title: { fontSize: 16, lineHeight: 20, color: '#252936' },
  description: { fontSize: 12, lineHeight: 17.4, fontWeight: '500', color: '#565D6B' },
  button: {
    minHeight: 46,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    paddingHorizontal: 16,
    borderRadius: 15,
    backgroundColor: '#111318',
    boxShadow: '0px 10px 11px rgba(18,21,30,0.16)',
  },
  buttonPressed: {
    backgroundColor: '#1a1b20',
    transform: [{ scale: 0.98 }],
    boxShadow: '0px 4px 6px rgba(18,21,30,0.16)',
  },
  buttonFill: { ...absoluteFillObject, borderRadius: 15, overflow: 'hidden' },
  highlight: { height: 1 },
  provider: { marginTop: -5, fontSize: 10.5, lineHeight: 14.7, textAlign: 'center', color: '#8D929D' },
});
