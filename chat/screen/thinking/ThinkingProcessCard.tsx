/*
 * Draws one answer round as a card that folds: a pressable header with a title in seconds, a meta
 * text and a chevron, over a body with a progress bar and the notes and steps. The content comes
 * ready made in `view`; the card holds just its own open state and the measured width of the bar.
 * A header press first starts the height movement of `useFold`, then stores the new state and
 * reports it. The body stays mounted until the closing movement ends, so that there is something
 * left to shrink.
 */
import { type ReactNode, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import Animated from 'react-native-reanimated';

import type { TimeSpan } from '@/chat/engine/thinking/spans';
import type { ThinkingCardModel, ThinkingCardNode } from '@/chat/engine/thinking/thinkingCard';
import { useRoundSeconds } from '@/chat/engine/thinking/thinkingHooks';
import {
  defaultThinkingMetaLabel,
  defaultThinkingPreparingLabel,
  defaultThinkingSecondsLabel,
  defaultThoughtForLabel,
} from '@/chat/engine/thinking/thinkingLabels';
import { THINKING_CARD_COLORS, THINKING_CARD_TYPOGRAPHY, THINKING_CARD_TYPOGRAPHY_COMPACT } from '@/chat/text/styles';
import type { AppLocale } from '@/i18n/appLocale';
import { DarizidThinkingLoader } from '@/shell/ui-kit/DarizidThinkingLoader';
import { ErrorBoundary } from '@/shell/ui-kit/ErrorBoundary';
import { useAppColorScheme } from '@/shell/ui-kit/theme';

import { FoldChevron } from '../messages/messageIcons';
import { ThinkingProcessProgress } from './ThinkingProcessProgress';
import { ThinkingStepRow, thinkingUiFont } from './ThinkingStepRow';
import { useFold } from './useFold';

/** Between a card and the answer text under it. */
export const THINKING_CARD_GAP_BOTTOM = 16;

const LOADER_SIZE = 40;
const HEADER_GAP = 7;
/**
 * Pulls the loader over the header gap: 7 - 6 leaves 1 between its box and the title. In a
 * finished card the margin is 6 - 7 = -1, which turns the gap after the chevron into 6.
 */
const OVERLAP = 6;
const BODY_INDENT = 22;

type NoteNode = Extract<ThinkingCardNode, { kind: 'note' }>;
type StepNode = Extract<ThinkingCardNode, { kind: 'step' }>;
type SecondsLabel = (seconds: number) => string;

interface ThinkingTime {
  isRunning: boolean;
  span?: TimeSpan | null;
  /** Milliseconds. */
  thinkMs?: number;
}

interface ThinkingProcessCardProps extends ThinkingTime {
  view: ThinkingCardModel;
  locale: AppLocale;
  /** The stored open state, which wins over the card's own. */
  expanded?: boolean;
  /**
   * Called with the new state on a header press, but not when the card folds because the round
   * ended.
   */
  onExpandedChange?: (expanded: boolean) => void;
  /** By step id. */
  stepExpanded?: Readonly<Record<string, boolean>>;
  /** Without it the steps keep their open states themselves. */
  onStepExpandedChange?: (stepId: string, expanded: boolean) => void;
  renderNote?: (note: NoteNode) => ReactNode;
  /**
   * Called for each step whenever the body is drawn, even while that step's panel is shut, since
   * the row decides whether to show the result.
   */
  renderStepDetail?: (step: StepNode) => ReactNode;
  /** The title while the round runs. */
  thinkingSecondsLabel?: SecondsLabel;
  /** The title afterwards. */
  thoughtForLabel?: SecondsLabel;
}

/** The notes and tool steps of one answer round, open while the round runs. */
export function ThinkingProcessCard({
  view,
  isRunning,
  span,
  thinkMs,
  locale,
  expanded,
  onExpandedChange,
  stepExpanded,
  onStepExpandedChange,
  renderNote,
  renderStepDetail,
  thinkingSecondsLabel,
  thoughtForLabel,
}: ThinkingProcessCardProps) {
  const scheme = useAppColorScheme();
  const [ownExpanded, setOwnExpanded] = useState<boolean>();
  // Stays 0 until the first layout; the bar leaves out its glow and sheen until then.
  const [progressWidth, setProgressWidth] = useState(0);
  const { isClosing, toggle, onContentLayout, style: foldStyle } = useFold();
  // The first value that is neither null nor undefined decides, so a stored `false` keeps even a
  // running card shut. With no stored state and no press, the card is open while the round runs
  // and shuts when it ends. After one press `ownExpanded` is a boolean, and the end of the round
  // no longer moves the card.
  const isOpen = expanded ?? ownExpanded ?? isRunning;
  const chevron = <FoldChevron open={isOpen} size={9} color={THINKING_CARD_COLORS.chevron[scheme]} />;

  function onPressHeader() {
    // Takes the state from before the press, from which it picks the direction and the starting
    // height.
    toggle(isOpen);
    setOwnExpanded(!isOpen);
    onExpandedChange?.(!isOpen);
  }

  return (
    <View style={[styles.card, isRunning && { marginTop: 2 }]}>
      <Pressable
        role="button"
        aria-expanded={isOpen}
        onPress={onPressHeader}
        style={[styles.header, isRunning ? styles.runningHeader : styles.finishedHeader]}
      >
        {isRunning ? (
          <View style={{ marginRight: -OVERLAP }}>
            <DarizidThinkingLoader size={LOADER_SIZE} />
          </View>
        ) : (
          <View style={{ marginRight: OVERLAP - HEADER_GAP }}>{chevron}</View>
        )}
        <CardTitle
          isRunning={isRunning}
          span={span}
          thinkMs={thinkMs}
          locale={locale}
          label={isRunning ? thinkingSecondsLabel : thoughtForLabel}
        />
        <Text
          numberOfLines={1}
          allowFontScaling={false}
          style={[thinkingUiFont.regular, styles.meta, { color: THINKING_CARD_COLORS.mute[scheme] }]}
        >
          {metaText(view, isRunning, locale)}
        </Text>
        {isRunning && chevron}
      </Pressable>
      {(isOpen || isClosing) && (
        <Animated.View aria-hidden={!isOpen} style={foldStyle}>
          <View onLayout={onContentLayout}>
            {isRunning && (
              <View
                onLayout={({ nativeEvent }) => setProgressWidth(nativeEvent.layout.width)}
                style={styles.progressArea}
              >
                <ThinkingProcessProgress target={view.progressTarget} done={!isRunning} width={progressWidth} />
              </View>
            )}
            {view.nodes.length > 0 && (
              <View style={styles.nodes}>
                {view.nodes.map((node, index) => {
                  if (node.kind === 'note') {
                    return (
                      <View key={node.id} style={styles.note}>
                        {renderNote ? renderNote(node) : <PlainNote text={node.text} />}
                      </View>
                    );
                  }
                  const isLast = index === view.nodes.length - 1;
                  const isStepRunning = node.step.status === 'running';
                  // A finished step at the end of a running round has nothing after it yet, so the
                  // waiting label goes under it. With two finished steps the second one waits;
                  // once a note follows, it is no longer last and gets a plain connector instead.
                  const isWaiting = isLast && isRunning && !isStepRunning;
                  // Each step has its own boundary with an empty fallback, so that a failing row
                  // need not take the card with it. The toggle handler is passed on only if the
                  // card has one, because its mere presence tells the row to leave its open state
                  // to the parent.
                  return (
                    <ErrorBoundary key={node.id} testID="thinking-step" content={node.step.status} fallback={null}>
                      <ThinkingStepRow
                        step={node.step}
                        cardRunning={isRunning}
                        expanded={stepExpanded?.[node.id]}
                        onToggleExpanded={onStepExpandedChange && ((open) => onStepExpandedChange(node.id, open))}
                        connectorText={isWaiting ? view.waitingLabel : undefined}
                        showConnector={!isLast || isWaiting}
                        liveText={isStepRunning ? view.liveLine : undefined}
                      >
                        {renderStepDetail?.(node)}
                      </ThinkingStepRow>
                    </ErrorBoundary>
                  );
                })}
              </View>
            )}
          </View>
        </Animated.View>
      )}
    </View>
  );
}

/**
 * Counts appear with the first finished step. Before that a running round shows the preparing
 * label, and a round that ends without a finished step shows nothing.
 */
function metaText(view: ThinkingCardModel, isRunning: boolean, locale: AppLocale): string {
  if (view.doneStepCount > 0) {
    return defaultThinkingMetaLabel(view.doneStepCount, view.totalSourceCount, locale, {
      dataPoints: view.totalDataPoints,
      news: view.totalNews,
    });
  }
  return isRunning ? defaultThinkingPreparingLabel(locale) : '';
}

interface CardTitleProps extends ThinkingTime {
  locale: AppLocale;
  label?: SecondsLabel;
}

/** Stands by itself, so that the passing seconds draw nothing else again. */
function CardTitle({ isRunning, span, thinkMs, locale, label }: CardTitleProps) {
  const scheme = useAppColorScheme();
  // With no time known the title counts from 0 instead of staying empty.
  const seconds = useRoundSeconds(isRunning, thinkMs, span) ?? 0;
  const defaultLabel = isRunning ? defaultThinkingSecondsLabel : defaultThoughtForLabel;
  return (
    <Text
      numberOfLines={1}
      allowFontScaling={false}
      style={[thinkingUiFont.medium, styles.title, { color: THINKING_CARD_COLORS.ink[scheme] }]}
    >
      {label ? label(seconds) : defaultLabel(seconds, locale)}
    </Text>
  );
}

function PlainNote({ text }: { text: string }) {
  const scheme = useAppColorScheme();
  return (
    <Text
      allowFontScaling={false}
      style={[thinkingUiFont.regular, styles.plainNote, { color: THINKING_CARD_COLORS.faint[scheme] }]}
    >
      {text}
    </Text>
  );
}

/**
 * The body's indent and the width of the nodes add up to the card: 22 + 538 = 560. Tabular digits
 * keep the title from changing width with each second, and the meta text, not the title, gives way
 * when the header is narrow.
 */
const styles = StyleSheet.create({
  card: { width: '100%', maxWidth: 560, marginBottom: THINKING_CARD_GAP_BOTTOM },
  header: { flexDirection: 'row', alignItems: 'center', gap: HEADER_GAP, paddingRight: 8 },
  runningHeader: { minHeight: 46, paddingBottom: 6 },
  finishedHeader: { minHeight: 34, paddingBottom: 2 },
  title: {
    flexShrink: 0,
    fontSize: THINKING_CARD_TYPOGRAPHY_COMPACT.title,
    lineHeight: 19,
    fontVariant: ['tabular-nums'],
  },
  meta: { flex: 1, fontSize: THINKING_CARD_TYPOGRAPHY_COMPACT.meta, lineHeight: 19 },
  progressArea: { maxWidth: 372, marginLeft: BODY_INDENT },
  nodes: { maxWidth: 538, marginLeft: BODY_INDENT, paddingTop: 8 },
  note: { marginLeft: 20, marginRight: 8, marginBottom: 8 },
  plainNote: {
    fontSize: THINKING_CARD_TYPOGRAPHY.detail,
    lineHeight: Math.round(THINKING_CARD_TYPOGRAPHY.detail * 1.62),
  },
});
