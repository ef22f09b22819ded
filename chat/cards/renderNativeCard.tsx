/*
 * Turns a card reference from an answer into a view. The type picks the card and decides how the
 * raw parameter text is read: split at commas, parsed as JSON, or left to a parser or to the card
 * itself. Errors are caught in two places, while the element is made and while it is drawn, and
 * both lead to the same notice. Parsed JSON is kept in a small module-wide cache, so that repeated
 * renders of the same text pass the same object.
 */
import clsx from 'clsx';
import type { ReactNode } from 'react';
import { Text, View } from 'react-native';

import { parseCardIdList } from '@/chat/text/markers';
import { ErrorBoundary } from '@/shell/ui-kit/ErrorBoundary';
import { lineIcon } from '@/shell/ui-kit/icons';

import { cardViews } from './cardViews';
import { useNativeCardContext } from './context';
import { DiscoveryCardSlot, hasDiscoveryCardRenderer } from './DiscoveryCardSlot';
import { parseOrderDetailCardParams } from './orders/orderParams';
import { isPortfolioData } from './portfolio/portfolioData';

/** The kinds of card that the app can draw. */
export type ChatCardType =
  | 'symbol'
  | 'wl'
  | 'placeOrder'
  | 'orderDetail'
  | 'userPosition'
  | 'voskstarId'
  | 'aiPortfolio'
  | 'chart'
  | 'discovery';

/** A card as an answer names it. */
export interface ChatCardRef {
  blockId: string;
  /** A `ChatCardType`, or any other word that the service wrote. */
  cardType: string;
  /** Raw text; its form depends on the card type. */
  cardParams: string;
  /**
   * Only the portfolio card needs it; without it that card is replaced by a request to sign in.
   */
  userId?: string;
  /**
   * Handed on to the order placing card alone.
   */
  isLastBlock?: boolean;
}

const InfoIcon = lineIcon('M2 12a10 10 0 1 0 20 0 10 10 0 1 0-20 0M12 11v5.6M12 7.5v.1', { size: 18, strokeWidth: 2 });

const PARSED_LIMIT = 50;
/**
 * Shared by all cards, with the raw text as the key. A Map keeps the order of insertion, on which
 * dropping the oldest entry relies.
 */
const parsedParams = new Map<string, unknown>();

/** The same text gives the same object, or a card would start its requests anew at each streamed piece. */
function parseParams(text: string): unknown {
  if (!parsedParams.has(text)) {
    // Broken JSON throws before anything is stored, so it is parsed again at the next render, and
    // the error goes up to `renderNativeCard`.
    parsedParams.set(text, JSON.parse(text));
    // The 51st entry pushes out the one inserted first; reading an entry does not renew its place.
    // The new text is last in order, so it is still there for the return below. The key cannot be
    // undefined, as the map is not empty here.
    if (parsedParams.size > PARSED_LIMIT) parsedParams.delete(parsedParams.keys().next().value!);
  }
  return parsedParams.get(text);
}

/**
 * Called as a plain function, not used as a component, so that a parser that throws does so inside
 * the `try` of its caller.
 */
function cardView({ blockId, cardType, cardParams, userId, isLastBlock }: ChatCardRef): ReactNode {
  // The cast only lets the compiler check the case labels. Any other word still arrives here and
  // falls to the default.
  switch (cardType as ChatCardType) {
    case 'symbol':
      // Nothing is trimmed or dropped: "A, B" gives "A" and " B", and an empty text gives a list
      // with one empty string.
      return <cardViews.NativeSymbolCard symbols={cardParams.split(',')} />;
    case 'wl':
      return <NativeWlCard ids={cardParams.split(',')} />;
    case 'userPosition':
      return <NativeUserPositionCard symbols={cardParams.split(',')} />;
    case 'placeOrder':
      return <cardViews.NativePlaceOrderCard orders={parseParams(cardParams)} isLastBlock={isLastBlock} />;
    case 'orderDetail':
      return <cardViews.NativeOrderDetailCard orders={parseOrderDetailCardParams(cardParams)} />;
    case 'voskstarId':
      return <cardViews.NativeVoskstarCard ids={parseCardIdList(cardParams)} />;
    case 'discovery':
      // Without a registered renderer the type counts as unknown.
      return hasDiscoveryCardRenderer() ? <DiscoveryCardSlot params={cardParams} /> : <NativeUnknowCard />;
    case 'chart':
      return <cardViews.NativeChartCard params={cardParams} />;
    case 'aiPortfolio': {
      // Comes before parsing, so a user who is not signed in sees this notice even when the text
      // is broken.
      if (!userId) return <CardNotice textKey="card.aiPortfolioNeedLogin" />;
      const data = parseParams(cardParams);
      // Catches text that is valid JSON but has the wrong form, such as "null", for which parsing
      // does not throw.
      if (!isPortfolioData(data)) return <ParseErrorNotice />;
      return <cardViews.NativeAiPortfolioCard blockId={blockId} data={data} userId={userId} />;
    }
    default:
      return <NativeUnknowCard />;
  }
}

/** The view of one card. One that cannot be read or drawn shows a notice, and the answer around it stays. */
export function renderNativeCard(card: ChatCardRef): ReactNode {
  // The `try` covers only the making of the element, where parameters are parsed. The card's own
  // code runs later, when React renders it, and errors from there reach the ErrorBoundary instead.
  try {
    return (
      <ErrorBoundary testID="answer-card" content={card.cardParams} fallback={<ParseErrorNotice />}>
        {cardView(card)}
      </ErrorBoundary>
    );
  } catch {
    return <ParseErrorNotice />;
  }
}

const ParseErrorNotice = () => <CardNotice textKey="card.parseError" hasBorder />;

/**
 * The border marks a parse error; the sign-in notice goes without it.
 */
function CardNotice({ textKey, hasBorder = false }: { textKey: string; hasBorder?: boolean }) {
  const { t } = useNativeCardContext();
  return (
    <View
      className={clsx(
        'my-2 self-start rounded-xl bg-chat-error px-3 py-2',
        hasBorder && 'border border-chat-error-line',
      )}
    >
      <Text className="text-[12px] leading-[18px] text-danger">{t(textKey)}</Text>
    </View>
  );
}

/**
 * The default text stands in when the translation has no entry for the key.
 */
export function NativeUnknowCard() {
  const { t } = useNativeCardContext();
  return (
    <View className="my-2 w-full flex-row items-center justify-center gap-2 rounded-2xl border border-line bg-surface p-4">
      <InfoIcon color="#aeaeb2" />
      <Text className="text-[12px] leading-[18px] font-bold text-ink-faint">
        {t('card.unknown', { defaultValue: '卡片暂不支持显示' })}
      </Text>
    </View>
  );
}

function ListCard({ className, children }: { className: string; children: string }) {
  return (
    <View className={clsx('my-2 rounded-2xl px-4 py-3', className)}>
      <Text className="text-[12px] leading-[18px] font-bold text-ink">{children}</Text>
    </View>
  );
}

/**
 * The symbols go into one string: "NVDA" and "TSLA" read "NVDA, TSLA" after the label.
 */
export const NativeUserPositionCard = ({ symbols }: { symbols: string[] }) => (
  <ListCard className="bg-[#fdeef4]">{`持仓卡片: ${symbols.join(', ')}`}</ListCard>
);

export const NativeWlCard = ({ ids }: { ids: string[] }) => (
  <ListCard className="bg-[#eaf7f0]">{`股单卡片: ${ids.join(', ')}`}</ListCard>
);
