/*
 * Draws one step as a row with a dot, a title, an optional live text and, once the step has
 * stopped running, a meta label and a toggle for the detail panel. The line to the next row and
 * the waiting text under the last one belong to the row too, so the parent only says whether they
 * are wanted. Dot and line are placed absolutely, from constants derived from the row's padding
 * and line height. The open state lies with the parent if it passes a handler, otherwise in the
 * row.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { type ReactNode, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import Animated, { type CSSAnimationKeyframes } from 'react-native-reanimated';

import type { ThinkingStepView } from '@/chat/engine/thinking/thinkingCard';
import { useCarouselText } from '@/chat/engine/thinking/thinkingHooks';
import { THINKING_CARD_COLORS, THINKING_CARD_GRADIENT, THINKING_CARD_TYPOGRAPHY } from '@/chat/text/styles';
import { useAppColorScheme } from '@/shell/ui-kit/theme';

import { FoldChevron } from '../messages/messageIcons';

/** The two weights of the thinking panel. Its lines are set tight, so the phone may not add space around the glyphs. */
export const thinkingUiFont = {
  regular: { fontWeight: '400', includeFontPadding: false },
  medium: { fontWeight: '500', includeFontPadding: false },
} as const;

const STEP_LINE_HEIGHT = Math.round(THINKING_CARD_TYPOGRAPHY.step * 1.5);
const ROW_PADDING = 4;
const TEXT_INDENT = 20;
const DOT_SIZE = 6;
const DOT_LEFT = 6;
/**
 * Centres the dot on the title line: with a line height of 20 it would be 4 + (20 - 6) / 2 = 11.
 * The connector is measured from it as well, so a change of padding or line height moves both.
 */
const DOT_TOP = ROW_PADDING + (STEP_LINE_HEIGHT - DOT_SIZE) / 2;
const CONNECTOR_WIDTH = 1.5;
const CONNECTOR_GAP = 5;
const CONNECTOR_HEIGHT = 6;
const WAITING_CONNECTOR_COLOR = 'rgba(143,123,255,0.16)';
const GLOW_SIZE = 22;

/**
 * A negative offset lets the content sink in from above, a positive one lets it rise from below.
 */
const appearFrom = (offset: number): CSSAnimationKeyframes => ({
  from: { opacity: 0, transform: [{ translateY: offset }] },
  to: { opacity: 1, transform: [{ translateY: 0 }] },
});
const ROW_APPEARS = {
  animationName: appearFrom(-4),
  animationDuration: 280,
  animationTimingFunction: 'ease-out',
} as const;
const PANEL_APPEARS = { ...ROW_APPEARS, animationDuration: 200 } as const;
const TEXT_APPEARS = { ...ROW_APPEARS, animationName: appearFrom(5), animationDuration: 360 } as const;

interface ThinkingStepRowProps {
  step: ThinkingStepView;
  /** The card around the step still runs. */
  cardRunning?: boolean;
  /**
   * Counts only together with `onToggleExpanded`; without the handler it is ignored.
   */
  expanded?: boolean;
  /** Without it the row keeps its open state itself. */
  onToggleExpanded?: (expanded: boolean) => void;
  /** What the card waits for, written beside the line under this row. */
  connectorText?: string;
  /**
   * Also needed for `connectorText`, which is not drawn without it.
   */
  showConnector?: boolean;
  liveText?: string;
  /**
   * The content of the detail panel, drawn only if the step has a summary or sources of its own.
   */
  children?: ReactNode;
}

/** One tool step of a thinking card. */
export function ThinkingStepRow({
  step,
  cardRunning = true,
  expanded = false,
  onToggleExpanded,
  connectorText,
  showConnector = false,
  liveText,
  children,
}: ThinkingStepRowProps) {
  const scheme = useAppColorScheme();
  const [isOwnOpen, setOwnOpen] = useState(false);
  const isRunning = step.status === 'running';
  // Needs both, so a step still marked as running when its card has stopped no longer asks for a
  // moving text.
  const carouselText = useCarouselText(step.carousel, isRunning && cardRunning);
  // An empty live text falls through to the carousel, which `??` would not allow.
  const shownLiveText = liveText || carouselText;
  // A summary of spaces and an empty source list count as no detail. The row then has neither
  // toggle nor panel, even if its stored state says open.
  const hasDetail = Boolean(step.summary?.trim() || step.sources?.length);
  const isOpen = onToggleExpanded ? expanded : isOwnOpen;

  // The connector comes first so that the row, the dot and the panel are painted over it. The dot
  // stands beside the row's inner view, not in it, because that view clips its overflow and would
  // cut the glow. Live and waiting texts use themselves as keys: a new text mounts a new view,
  // which plays the appearing animation again. The toggle takes the step's title as its spoken
  // label only if there is no meta label to read out.
  return (
    <Animated.View style={ROW_APPEARS}>
      {showConnector && <Connector isWaiting={Boolean(connectorText)} />}
      <View className="flex-row items-center overflow-hidden rounded-[10px]" style={styles.row}>
        {isRunning && (
          <LinearGradient
            colors={[THINKING_CARD_COLORS.rowActive[scheme], THINKING_CARD_COLORS.rowActiveMid[scheme], 'transparent']}
            locations={[0, 0.58, 1]}
            start={{ x: 0, y: 0 }}
            end={{ x: 1, y: 0 }}
            style={StyleSheet.absoluteFill}
          />
        )}
        <Text
          numberOfLines={1}
          allowFontScaling={false}
          style={[
            isRunning ? thinkingUiFont.medium : thinkingUiFont.regular,
            styles.title,
            { color: THINKING_CARD_COLORS.labelStrong[scheme] },
          ]}
        >
          {step.title}
        </Text>
        {shownLiveText && (
          <Animated.View key={shownLiveText} style={[TEXT_APPEARS, { flex: 1, minWidth: 78 }]}>
            <Text
              numberOfLines={1}
              allowFontScaling={false}
              style={[
                thinkingUiFont.regular,
                styles.liveText,
                { color: THINKING_CARD_COLORS[isRunning ? 'liveActive' : 'live'][scheme] },
              ]}
            >
              {shownLiveText}
            </Text>
          </Animated.View>
        )}
        {!isRunning && hasDetail && (
          <Pressable
            role="button"
            aria-expanded={isOpen}
            aria-label={step.metaLabel ? undefined : step.title}
            hitSlop={8}
            onPress={() => (onToggleExpanded ?? setOwnOpen)(!isOpen)}
            className="ml-auto shrink-0 flex-row items-center gap-[5px]"
          >
            {step.metaLabel && <MetaLabel text={step.metaLabel} />}
            <FoldChevron open={isOpen} size={8} color={THINKING_CARD_COLORS.chip[scheme]} />
          </Pressable>
        )}
        {!isRunning && !hasDetail && step.metaLabel && (
          <View className="ml-auto shrink-0">
            <MetaLabel text={step.metaLabel} />
          </View>
        )}
      </View>
      {isRunning ? (
        <ActiveDot />
      ) : (
        <View style={[styles.dot, { backgroundColor: THINKING_CARD_COLORS.dotDone[scheme] }]} />
      )}
      {isOpen && hasDetail && (
        <Animated.View
          style={[
            PANEL_APPEARS,
            styles.panel,
            {
              borderColor: THINKING_CARD_COLORS.panelBorder[scheme],
              backgroundColor: THINKING_CARD_COLORS.panelBg[scheme],
            },
          ]}
        >
          {children}
        </Animated.View>
      )}
      {showConnector && !connectorText && <View style={{ height: CONNECTOR_HEIGHT }} />}
      {showConnector && connectorText && (
        <Animated.View key={connectorText} style={[TEXT_APPEARS, styles.waiting]}>
          <Text
            numberOfLines={1}
            allowFontScaling={false}
            style={[thinkingUiFont.regular, styles.waitingText, { color: THINKING_CARD_COLORS.faint[scheme] }]}
          >
            {connectorText}
          </Text>
          <ThinkingPulseDots color={THINKING_CARD_COLORS.dotDone[scheme]} />
        </Animated.View>
      )}
    </Animated.View>
  );
}

function MetaLabel({ text }: { text: string }) {
  const scheme = useAppColorScheme();
  return (
    <Text
      numberOfLines={1}
      allowFontScaling={false}
      style={[thinkingUiFont.regular, styles.metaLabel, { color: THINKING_CARD_COLORS.chip[scheme] }]}
    >
      {text}
    </Text>
  );
}

/** Leads from the dot of a row to the dot of the next one, past whatever stands open between them. */
function Connector({ isWaiting }: { isWaiting: boolean }) {
  // A negative `bottom` carries the line into the next row. With a `DOT_TOP` of 11 it is 5 - 11 =
  // -6, so the line ends 6 below this row and 5 above the next dot. While waiting there is no next
  // dot, and the line stops 5 above the row's own end, beside the waiting text.
  const scheme = useAppColorScheme();
  return (
    <View
      style={[
        styles.connector,
        isWaiting
          ? { bottom: CONNECTOR_GAP, backgroundColor: WAITING_CONNECTOR_COLOR }
          : { bottom: CONNECTOR_GAP - DOT_TOP, backgroundColor: THINKING_CARD_COLORS.line[scheme] },
      ]}
    />
  );
}

/** Marks the step that runs. */
export const ActiveDot = () => (
  <View style={styles.dot}>
    <View style={styles.glowLayer}>
      <View style={styles.glow} />
    </View>
    <LinearGradient
      colors={[THINKING_CARD_GRADIENT[0], THINKING_CARD_GRADIENT[2]]}
      style={{ width: DOT_SIZE, height: DOT_SIZE, borderRadius: DOT_SIZE / 2 }}
    />
  </View>
);

/**
 * Alternating makes one fade and return last 2 × 540 = 1080 ms. The dots use the same cycle with
 * starts 160 ms apart, so they keep their distance and look like a wave.
 */
const PULSE = {
  animationName: { from: { opacity: 1 }, to: { opacity: 0.22 } },
  animationDuration: 540,
  animationTimingFunction: 'ease-in-out',
  animationIterationCount: 'infinite',
  animationDirection: 'alternate',
} as const;

/** Three dots after a text that stands for something still to come. */
export const ThinkingPulseDots = ({ color }: { color: string }) => (
  <View className="ml-[3px] flex-row items-center gap-[3px]" style={{ pointerEvents: 'none' }}>
    {[0, 160, 320].map((animationDelay) => (
      <Animated.View
        key={animationDelay}
        style={[PULSE, { animationDelay, width: 3, height: 3, borderRadius: 1.5, backgroundColor: color }]}
      />
    ))}
  </View>
);

/**
 * The glow layer is centred on the dot by (6 - 22) / 2 = -8 on both axes. The connector is centred
 * under it at 6 + (6 - 1.5) / 2 = 8.25 and starts 5 below it.
 */
const styles = StyleSheet.create({
  row: { gap: 10, paddingVertical: ROW_PADDING, paddingLeft: TEXT_INDENT, paddingRight: 8 },
  title: {
    flexShrink: 1,
    maxWidth: '58%',
    fontSize: THINKING_CARD_TYPOGRAPHY.step,
    lineHeight: STEP_LINE_HEIGHT,
  },
  liveText: { fontSize: 12, lineHeight: STEP_LINE_HEIGHT },
  metaLabel: { fontSize: 11.5, lineHeight: STEP_LINE_HEIGHT },
  dot: {
    position: 'absolute',
    left: DOT_LEFT,
    top: DOT_TOP,
    width: DOT_SIZE,
    height: DOT_SIZE,
    borderRadius: DOT_SIZE / 2,
  },
  glowLayer: {
    position: 'absolute',
    left: (DOT_SIZE - GLOW_SIZE) / 2,
    top: (DOT_SIZE - GLOW_SIZE) / 2,
    width: GLOW_SIZE,
    height: GLOW_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    opacity: 0.16,
  },
  glow: { width: 12, height: 12, borderRadius: 6, backgroundColor: THINKING_CARD_GRADIENT[1], filter: 'blur(4px)' },
  panel: {
    marginTop: 3,
    marginBottom: 7,
    marginLeft: TEXT_INDENT,
    marginRight: 8,
    paddingVertical: 9,
    paddingHorizontal: 11,
    borderRadius: 10,
    borderWidth: 1,
  },
  connector: {
    position: 'absolute',
    left: DOT_LEFT + (DOT_SIZE - CONNECTOR_WIDTH) / 2,
    top: DOT_TOP + DOT_SIZE + CONNECTOR_GAP,
    width: CONNECTOR_WIDTH,
    borderRadius: CONNECTOR_WIDTH / 2,
  },
  waiting: { flexDirection: 'row', alignItems: 'center', paddingLeft: 31, paddingVertical: 6 },
  waitingText: { flexShrink: 1, fontSize: 12, lineHeight: 18 },
});
