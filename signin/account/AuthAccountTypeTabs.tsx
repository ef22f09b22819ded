import { useEffect } from 'react';
import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, {
  Easing,
  interpolateColor,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';

import { absoluteFillObject } from '@/service/utils/absoluteFillObject';

import { OtpHalo } from '../code/AuthOtpCells';
import { InsetTopRim } from '../InsetTopRim';
import { AUTH_FONT, AUTH_TABS, AUTH_TYPE, authTextStyle } from '../tokens';

interface AuthAccountTypeTabsProps {
  isPhone: boolean;
  emailLabel: string;
  phoneLabel: string;
  onSelectEmail: () => void;
  onSelectPhone: () => void;
  style?: StyleProp<ViewStyle>;
}

interface ShadowLayer {
  /** How far it reaches beyond the shape: left and right, top, bottom. */
  reach: [sides: number, top: number, bottom: number];
  extraRadius: number;
  strength: number;
}

const SHADOW_LAYERS: Record<'outer' | 'active', ShadowLayer[]> = {
  outer: [{ reach: [2, 1, 2], extraRadius: 2, strength: 0.5 }],
  active: [
    { reach: [3, 2, 4], extraRadius: 3, strength: 0.38 },
    { reach: [1.2, 0.8, 1.8], extraRadius: 4, strength: 0.18 },
  ],
};

interface AndroidBoxShadowProps {
  shadow: { opacity: number };
  radius: number;
  variant: 'outer' | 'active';
}

/** The system's own shadow would show through the translucent shapes. */
export const AndroidBoxShadow = ({ shadow, radius, variant }: AndroidBoxShadowProps) =>
  SHADOW_LAYERS[variant].map(({ reach, extraRadius, strength }) => (
    <OtpHalo
      key={extraRadius}
      reach={reach}
      radius={radius + extraRadius}
      color={`rgba(0,0,0,${shadow.opacity * strength})`}
    />
  ));

export function AuthAccountTypeTabsAndroid({ style, ...row }: AuthAccountTypeTabsProps) {
  return (
    <View style={[tabStyles.frame, style]}>
      <AndroidBoxShadow variant="outer" shadow={AUTH_TABS.outerShadow} radius={AUTH_TABS.radius} />
      <View style={tabStyles.shell}>
        <InsetTopRim color={AUTH_TABS.outerInsetTop} />
        <View style={tabStyles.border} />
        <AuthAccountTypeTabRow {...row} />
      </View>
    </View>
  );
}

export const AuthAccountTypeTabs = AuthAccountTypeTabsAndroid;

const SLIDE = { duration: 240, easing: Easing.out(Easing.cubic) };

export function AuthAccountTypeTabRow({
  isPhone,
  emailLabel,
  phoneLabel,
  onSelectEmail,
  onSelectPhone,
}: Omit<AuthAccountTypeTabsProps, 'style'>) {
  /** 0 for e-mail, 1 for phone. */
  const progress = useSharedValue(isPhone ? 1 : 0);
  useEffect(() => progress.set(withTiming(isPhone ? 1 : 0, SLIDE)), [isPhone, progress]);
  const pillStyle = useAnimatedStyle(() => ({ transform: [{ translateX: `${progress.get() * 100}%` }] }));

  // The pill leaves at the press; the screen changes its field a little later.
  const handleEmail = () => {
    if (!isPhone) return;
    progress.set(withTiming(0, SLIDE));
    onSelectEmail();
  };
  const handlePhone = () => {
    if (isPhone) return;
    progress.set(withTiming(1, SLIDE));
    onSelectPhone();
  };

  return (
    <View role="tablist" style={tabStyles.row}>
      <Animated.View style={[tabStyles.pill, pillStyle]}>
        <AndroidBoxShadow variant="active" shadow={AUTH_TABS.activeShadow} radius={AUTH_TABS.tabRadius} />
        <View style={tabStyles.pillBody}>
          <InsetTopRim color={AUTH_TABS.activeInsetTop} />
        </View>
      </Animated.View>
      <Tab label={emailLabel} selected={!isPhone} position={0} progress={progress} onPress={handleEmail} />
      <Tab label={phoneLabel} selected={isPhone} position={1} progress={progress} onPress={handlePhone} />
    </View>
  );
}

interface TabProps {
  label: string;
  selected: boolean;
  /** The progress at which the pill lies under this tab. */
  position: 0 | 1;
  progress: SharedValue<number>;
  onPress: () => void;
}

function Tab({ label, selected, position, progress, onPress }: TabProps) {
  const [atStart, atEnd] = position === 0 ? [AUTH_TABS.ink, AUTH_TABS.inactive] : [AUTH_TABS.inactive, AUTH_TABS.ink];
  const labelStyle = useAnimatedStyle(() => ({ color: interpolateColor(progress.get(), [0, 1], [atStart, atEnd]) }));
  return (
    <Pressable role="tab" aria-selected={selected} onPress={onPress} style={tabStyles.tab}>
      <Animated.Text style={[tabStyles.label, labelStyle]}>{label}</Animated.Text>
    </Pressable>
  );
}

const tabStyles = StyleSheet.create({
  frame: {
    alignSelf: 'flex-start',
    width: AUTH_TABS.width,
    height: AUTH_TABS.tabHeight + 2 * AUTH_TABS.pad,
  },
  shell: {
    flex: 1,
    padding: AUTH_TABS.pad,
    borderRadius: AUTH_TABS.radius,
    backgroundColor: AUTH_TABS.outerBg,
    overflow: 'hidden',
  },
  border: {
    ...absoluteFillObject,
    borderRadius: AUTH_TABS.radius,
    borderWidth: 1,
    borderColor: AUTH_TABS.outerBorder,
    pointerEvents: 'none',
  },
  row: { flex: 1, flexDirection: 'row' },
  pill: { position: 'absolute', left: 0, top: 0, bottom: 0, width: '50%', pointerEvents: 'none' },
  pillBody: {
    flex: 1,
    borderRadius: AUTH_TABS.tabRadius,
    backgroundColor: AUTH_TABS.activeBg,
    overflow: 'hidden',
  },
  tab: {
    flex: 1,
    minHeight: AUTH_TABS.tabHeight,
    paddingHorizontal: AUTH_TABS.tabPadH,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: AUTH_TABS.tabRadius,
    zIndex: 1,
  },
  label: {
    ...authTextStyle(AUTH_FONT.sansSemibold, AUTH_TYPE.tab),
    includeFontPadding: false,
    textAlignVertical: 'center',
  },
});
