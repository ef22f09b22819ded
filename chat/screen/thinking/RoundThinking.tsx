import { memo, useState } from 'react';

import type { MessageRound } from '@/chat/engine/thinking/messageRounds';
import { resolveThinkingCard, type ThinkingCardModel } from '@/chat/engine/thinking/thinkingCard';
import { reasoningPanelStorageKey, toolProcessItemStorageKey } from '@/chat/engine/thinking/toolProcess';
import type { AppLocale } from '@/i18n/appLocale';
import { useIsDarkMode } from '@/shell/ui-kit/theme';

import { ThinkingProcessCard } from './ThinkingProcessCard';
import { ThinkingMarkdown, ToolProcessDetail } from './ToolProcessDetail';

type StoredFlags = Readonly<Record<string, boolean>>;

/** How every thinking card of a conversation is drawn. */
export interface ThinkingPanelProps {
  locale: AppLocale;
  thoughtForLabel?: (seconds: number) => string;
  onLinkPress?: (url: string) => void;
  /** Open states of the cards and of their steps, by storage key. */
  toolProcessExpanded?: StoredFlags;
  /** Without it the cards keep their open states themselves. */
  onToolProcessExpandedChange?: (key: string, expanded: boolean) => void;
}

interface RoundThinkingProps extends ThinkingPanelProps {
  round: MessageRound;
  blockId?: string;
  createTime?: number;
  isRunning: boolean;
  thinkMs?: number;
  /** Open unless the person has closed it. */
  startsOpen: boolean;
}

const PREPARING_CARD: ThinkingCardModel = {
  nodes: [],
  stepCount: 0,
  doneStepCount: 0,
  totalSourceCount: 0,
  totalDataPoints: 0,
  totalNews: 0,
  progressTarget: 0.08,
};

/** The thinking card of one round, with the states that are stored for it. */
export const RoundThinking = memo(function RoundThinking({
  round,
  blockId,
  createTime,
  isRunning,
  thinkMs,
  startsOpen,
  locale,
  thoughtForLabel,
  onLinkPress,
  toolProcessExpanded,
  onToolProcessExpandedChange,
}: RoundThinkingProps) {
  const isDark = useIsDarkMode();
  const [ownExpanded, setOwnExpanded] = useState<boolean>();
  const isPreparing = round.items.length === 0;
  const panelKey = reasoningPanelStorageKey(blockId, createTime, round.id);
  const stepKey = (stepId: string) => toolProcessItemStorageKey(blockId, stepId, createTime);
  const storedExpanded = onToolProcessExpandedChange ? toolProcessExpanded?.[panelKey] : ownExpanded;

  function storeExpanded(expanded: boolean) {
    if (onToolProcessExpandedChange) onToolProcessExpandedChange(panelKey, expanded);
    else setOwnExpanded(expanded);
  }
  function storeStepExpanded(stepId: string, expanded: boolean) {
    // Otherwise the card would close over the opened step as soon as it has stopped running.
    if (expanded) storeExpanded(true);
    onToolProcessExpandedChange?.(stepKey(stepId), expanded);
  }

  return (
    <ThinkingProcessCard
      view={isPreparing ? PREPARING_CARD : resolveThinkingCard(round, isRunning, locale)}
      isRunning={isRunning}
      span={round.span}
      thinkMs={thinkMs}
      locale={locale}
      expanded={isPreparing ? undefined : (storedExpanded ?? (startsOpen || undefined))}
      onExpandedChange={isPreparing ? undefined : storeExpanded}
      stepExpanded={toolProcessExpanded && stepFlags(round, toolProcessExpanded, stepKey)}
      onStepExpandedChange={onToolProcessExpandedChange && storeStepExpanded}
      thoughtForLabel={thoughtForLabel}
      renderNote={({ text }) => <ThinkingMarkdown content={text} isGrowing={isRunning} onLinkPress={onLinkPress} />}
      renderStepDetail={({ step }) => (
        <ToolProcessDetail
          sources={step.sources}
          summary={step.summary}
          locale={locale}
          onLinkPress={onLinkPress}
          isDark={isDark}
        />
      )}
    />
  );
}, roundThinkingPropsEqual);

function stepFlags({ tools }: MessageRound, stored: StoredFlags, keyOf: (stepId: string) => string) {
  const flags: Record<string, boolean> = {};
  for (const { id } of tools) {
    const flag = stored[keyOf(id)];
    if (flag !== undefined) flags[id] = flag;
  }
  return flags;
}

/** A growing answer text makes its round a new object many times a second; the thinking before it stays as it is. */
function roundThinkingPropsEqual(before: RoundThinkingProps, after: RoundThinkingProps): boolean {
  const names = Object.keys(after) as (keyof RoundThinkingProps)[];
  return names.every((name) => name === 'round' || Object.is(before[name], after[name])) && looksEqual(before, after);
}

const looksEqual = ({ round: before }: RoundThinkingProps, { round: after }: RoundThinkingProps) =>
  before === after || lookOf(before) === lookOf(after);

const lookOf = ({ id, span, items }: MessageRound) =>
  JSON.stringify([
    id,
    span,
    items.map((item) =>
      item.kind === 'thinking'
        ? item.text.length
        : item.items.map(({ summary, sources, ...step }) => [step, summary?.length, sources?.length]),
    ),
  ]);
