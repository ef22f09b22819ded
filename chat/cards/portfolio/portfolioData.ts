import { isRecord } from '@/service/utils/unknownValues';

export interface PortfolioDetail {
  symbol: string;
  /** The weight, as a fraction of 1. */
  percentage: number;
}

export interface AiPortfolioCardData {
  title?: string;
  description?: string;
  portfolioDetails: PortfolioDetail[];
}

const isOptionalText = (value: unknown) => typeof (value ?? '') === 'string';

/** One unreadable holding spoils the whole: without it the card would show, and test, another portfolio. */
export function isPortfolioData(value: unknown): value is AiPortfolioCardData {
  return (
    isRecord(value) &&
    isOptionalText(value.title) &&
    isOptionalText(value.description) &&
    Array.isArray(value.portfolioDetails) &&
    value.portfolioDetails.every((detail) => isRecord(detail) && typeof detail.symbol === 'string')
  );
}
