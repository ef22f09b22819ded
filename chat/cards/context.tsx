import { createContext, type ReactNode, use, useMemo } from 'react';

import { useTranslation } from '@/i18n/useTranslation';

/** The composer of the chat, as far as cards may use it. */
export interface CardChatInput {
  getInputValue: () => string;
  setInputValue: (text: string) => void;
  /** Sends the text as the person's next question; settles once the chat has taken or refused it. */
  sendMessage: (text: string) => Promise<unknown>;
  focus?: () => void;
}

/** What the chat screen gives to every card. */
export interface NativeCardContextValue {
  isChinese?: boolean;
  userId?: string;
  chatId?: string;
  chatInput?: CardChatInput;
  onSymbolPress?: (symbol: { market: string; symbol: string }) => void;
  onOpenUrl?: (url: string) => void;
  /** The address is opened where the trading app is missing. */
  onAiPortfolioPress?: (url: string) => void;
  onVoskstarPress?: (userId: string) => void;
}

export type Translate = (key: string, options?: Record<string, unknown>) => string;

interface ResolvedCardContext extends NativeCardContextValue {
  t: Translate;
  isChinese: boolean;
}

/** Keys that begin with "card." are looked up in the namespace `card`; all others go through unchanged. */
export function createCardTranslator(t: Translate): Translate {
  return (key, options) =>
    typeof key === 'string' && key.startsWith('card.')
      ? t(key.slice('card.'.length), { ...options, ns: 'card' })
      : t(key, options);
}

const NativeCardContext = createContext<NativeCardContextValue>({});

export function NativeCardProvider({ value, children }: { value: NativeCardContextValue; children?: ReactNode }) {
  return <NativeCardContext value={value}>{children}</NativeCardContext>;
}

export function useNativeCardContext(): ResolvedCardContext {
  const value = use(NativeCardContext);
  const { t, i18n } = useTranslation();
  const cardT = useMemo(() => createCardTranslator(t as unknown as Translate), [t]);
  const isChinese = value.isChinese ?? (i18n.language === 'zh-Hans' || i18n.language === 'zh-Hant');
  return useMemo(() => ({ ...value, t: cardT, isChinese }), [value, cardT, isChinese]);
}

type BrokerGuideRenderer = (guide: { broker?: string }) => ReactNode;

let brokerGuideRenderer: BrokerGuideRenderer | null = null;

/** The broker screens draw the guide that an answer can ask for with a link. */
export function registerBrokerGuideRenderer(renderer: BrokerGuideRenderer) {
  brokerGuideRenderer = renderer;
}
export const hasBrokerGuideRenderer = () => brokerGuideRenderer !== null;
export const renderBrokerGuide: BrokerGuideRenderer = (guide) => brokerGuideRenderer?.(guide) ?? null;
