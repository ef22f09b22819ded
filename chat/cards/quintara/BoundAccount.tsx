import { useState } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';

import { absoluteFillObject } from '@/service/utils/absoluteFillObject';
import { lineIcon } from '@/shell/ui-kit/icons';

import { useChatCardClick } from '../tracking';
import type { QuintaraAccountCardOption, QuintaraAccountCardProps } from './accountCardProps';
import { type AccountCardTheme, LIVE_THEME, PAPER_THEME } from './accountCardThemes';
import { AccountHolder } from './AccountHolder';
import { useQuintaraFxClock } from './paperMotion';
import { QuintaraPaperScreenFx } from './QuintaraPaperScreenFx';
import { SwitchSheen } from './SwitchSheen';
import type { CardMeasures } from './useCardMeasures';

const SwitchIcon = lineIcon('M4 8h16M16 4l4 4-4 4M20 16H4M8 12l-4 4 4 4', { size: 14 });
const LiveIcon = lineIcon('M4 21v-3M8 21v-5M12 21v-4M16 21v-6M20 21v-9M3 13l5.5-5.5 4 3.5L21 3', { size: 15 });
const PaperIcon = lineIcon('M8.5 3h7M10 3v6.5L4.7 19a1.4 1.4 0 0 0 1.2 2h12.2a1.4 1.4 0 0 0 1.2-2L14 9.5V3M7 15h10', {
  size: 15,
});

const DASHES = 60;

/** How often a choice has gone from unselected to selected. The first value seen never counts. */
function useSelectCount(selected: boolean | undefined) {
  const [seen, setSeen] = useState({ selected, count: 0 });
  if (seen.selected !== selected) {
    setSeen({ selected, count: seen.selected === false && selected ? seen.count + 1 : seen.count });
  }
  return seen.count;
}

/** A linked account: a card with its actions or, with `option`, one choice of a radio group. */
export function BoundAccount({ measures, ...props }: QuintaraAccountCardProps & { measures: CardMeasures }) {
  const { accountType, displayName, qvIdLabel, avatarUrl, brandLogoUri, option, disabled = false } = props;
  const isPaper = accountType === 'paper';
  const theme = isPaper ? PAPER_THEME : LIVE_THEME;
  const clock = useQuintaraFxClock(isPaper);
  const selectCount = useSelectCount(option?.selected);
  const { size, row, measureCard, measureRow } = measures;

  const card = (
    <View
      testID="bound-account"
      onLayout={measureCard}
      style={[
        styles.card,
        { backgroundColor: theme.cardBg, borderColor: theme.cardBorder, borderRadius: theme.radius },
        !option && styles.spaced,
      ]}
    >
      {isPaper && (
        <QuintaraPaperScreenFx
          width={size.w}
          height={size.h}
          radius={theme.radius}
          contentRect={row}
          tearClock={clock}
        />
      )}
      <View style={[styles.content, { paddingBottom: option ? 14 : 12 }]}>
        <Header {...props} theme={theme} isPaper={isPaper} />
        <View className="flex-row items-center gap-3" onLayout={measureRow}>
          <AccountHolder
            displayName={displayName}
            secondLine={option?.subline ?? qvIdLabel}
            avatarUrl={avatarUrl}
            brandLogoUri={brandLogoUri}
            theme={theme}
            isPaper={isPaper}
            clock={clock}
          />
          {option && <RadioMark option={option} color={theme.accent} />}
        </View>
        {!option && <Divider theme={theme} />}
        {!option && <ModeRow {...props} theme={theme} isPaper={isPaper} />}
      </View>
      {option?.selected && <View style={[styles.ring, { borderColor: theme.accent, borderRadius: theme.radius }]} />}
      <SwitchSheen trigger={option ? selectCount : isPaper} width={size.w} />
    </View>
  );
  if (!option) return card;

  const opacity = option.selected ? 1 : 0.55;
  return (
    <Pressable
      role="radio"
      aria-checked={option.selected}
      disabled={disabled}
      onPress={() => option.onSelect()}
      needsOffscreenAlphaCompositing
      style={{ opacity: disabled ? 0.7 : opacity, borderRadius: theme.radius }}
    >
      {card}
    </Pressable>
  );
}

type RowProps = QuintaraAccountCardProps & { theme: AccountCardTheme; isPaper: boolean };

function Header({ labels, option, onPressUnbind, disabled, theme, isPaper }: RowProps) {
  const ModeIcon = isPaper ? PaperIcon : LiveIcon;
  return (
    <View className="flex-row items-center justify-between gap-2.5">
      <View className="min-w-0 shrink flex-row items-center">
        {option && (
          <View className="mr-[5px]">
            <ModeIcon size={13} color={theme.muted} />
          </View>
        )}
        <Text numberOfLines={1} className="font-geist-semibold" style={[styles.header, { color: theme.muted }]}>
          {option ? option.label : labels.boundLabel}
        </Text>
        {option?.badge ? (
          <View className="ml-1.5 rounded-[5px] px-1.5 py-px" style={{ backgroundColor: theme.divider }}>
            <Text className="font-geist-bold" style={[styles.badge, { color: theme.heading }]}>
              {option.badge}
            </Text>
          </View>
        ) : null}
      </View>
      {onPressUnbind && (
        <Pressable role="button" hitSlop={8} disabled={disabled} onPress={() => onPressUnbind()}>
          {({ pressed }) => (
            <Text
              className="font-geist text-[11.04px]"
              style={pressed ? { color: theme.heading, textDecorationLine: 'underline' } : { color: theme.muted }}
            >
              {labels.unbind}
            </Text>
          )}
        </Pressable>
      )}
    </View>
  );
}

function RadioMark({ option, color }: { option: QuintaraAccountCardOption; color: string }) {
  if (option.pending) return <ActivityIndicator size="small" color={color} />;
  return (
    <View
      className="size-[18px] items-center justify-center rounded-full"
      style={{ borderWidth: 1.5, borderColor: color }}
    >
      {option.selected && <View className="size-2 rounded-full" style={{ backgroundColor: color }} />}
    </View>
  );
}

function Divider({ theme }: { theme: AccountCardTheme }) {
  return (
    <View className="h-px flex-row gap-[3px] overflow-hidden">
      {Array.from({ length: theme.dividerDashed ? DASHES : 1 }, (_, index) => (
        <View key={index} style={{ flex: 1, backgroundColor: theme.divider }} />
      ))}
    </View>
  );
}

function ModeRow({ labels, onPressSwitch, isSwitching = false, theme, isPaper }: RowProps) {
  const reportClick = useChatCardClick();
  const ModeIcon = isPaper ? PaperIcon : LiveIcon;
  return (
    <View className="flex-row items-center justify-between gap-2.5">
      <View className="min-w-0 shrink flex-row items-center gap-[7px]" style={isSwitching && styles.leaving}>
        <ModeIcon color={theme.accent} />
        <Text className="font-geist-bold" style={[styles.mode, { color: theme.accent }]}>
          {isPaper ? labels.paper : labels.live}
        </Text>
      </View>
      <Pressable
        role="button"
        aria-busy={isSwitching}
        disabled={isSwitching}
        onPress={() => {
          reportClick('switch_account', { target: isPaper ? 'live' : 'paper' });
          onPressSwitch();
        }}
      >
        {({ pressed }) => (
          <View
            className="min-h-9 flex-row items-center gap-[7px] rounded-full border px-3.5"
            style={{
              backgroundColor: pressed ? theme.buttonPressed : theme.button,
              borderColor: pressed ? theme.buttonPressedBorder : theme.buttonBorder,
            }}
          >
            {isSwitching ? (
              <ActivityIndicator size={14} color={theme.buttonInk} />
            ) : (
              <SwitchIcon color={theme.buttonInk} />
            )}
            <Text className="font-geist-semibold text-[11.84px]" style={{ color: theme.buttonInk }}>
              {labels.switchAccount}
            </Text>
          </View>
        )}
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { borderWidth: 0.5, overflow: 'hidden' },
  spaced: { marginTop: 6, marginBottom: 14 },
  content: { gap: 12, paddingTop: 15, paddingHorizontal: 18 },
  ring: { ...absoluteFillObject, borderWidth: 1, pointerEvents: 'none' },
  header: { flexShrink: 1, fontSize: 11.52, lineHeight: 17.28 },
  badge: { fontSize: 9.92, lineHeight: 14.9 },
  leaving: { opacity: 0.45 },
  mode: { flexShrink: 1, fontSize: 12.8, lineHeight: 17.9 },
});
