import { useEffect, useState } from 'react';

import { getOption, type OptionQuote } from '../cardApi';
import { useNativeCardContext } from '../context';
import { isFerrix as isFerrixSymbol, parseName } from '../optionSymbols';
import { useTickerWithLatest } from '../stores/tickerStore';
import { useChatCardClick } from '../tracking';
import { productCaption, readChangePercent, STOCK_INSTRUMENT } from './quoteTexts';

/** The yearly yield of a Ferrix product in percent, once its quote is there. */
function useYearYield(symbol: string): number | undefined {
  const [loaded, setLoaded] = useState<{ symbol: string; quote?: OptionQuote | null }>();
  useEffect(() => {
    if (!isFerrixSymbol(symbol)) return;
    let isWanted = true;
    const load = async () => getOption(symbol);
    load().then(
      (quote) => isWanted && setLoaded({ symbol, quote }),
      (error) => console.error(`Failed to fetch the option ${symbol}`, error),
    );
    return () => {
      isWanted = false;
    };
  }, [symbol]);

  const yearYield = loaded?.symbol === symbol ? Number(loaded.quote?.optionInfo?.yearYield ?? NaN) : NaN;
  return Number.isFinite(yearYield) ? yearYield : undefined;
}

/** What the card or tile of one symbol shows, and what a press on it does. */
export function useSymbolCardItem(writtenSymbol: string) {
  // A blank after the comma would shift the fields of an option symbol.
  const symbol = writtenSymbol.trim();
  const { record, latest, isLoading } = useTickerWithLatest(symbol);
  const { t, onSymbolPress } = useNativeCardContext();
  const reportClick = useChatCardClick();
  const yearYield = useYearYield(symbol);
  const isFerrix = isFerrixSymbol(symbol);

  function handlePress() {
    if (!record) return;
    reportClick('open_detail', { target: symbol, card_id: symbol });
    onSymbolPress?.({ market: record.ticker.market, symbol });
  }

  return {
    record,
    latest,
    isLoading,
    isFerrix,
    isStock: record?.ticker.instrument === STOCK_INSTRUMENT,
    changePercent: isFerrix ? yearYield : readChangePercent(latest?.changePercent),
    name: parseName({ name: record?.ticker.name, t }),
    newSymbol: productCaption(symbol, t),
    handlePress,
  };
}
