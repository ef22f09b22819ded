import { useMemo } from 'react';
import useSWR from 'swr';

import type { TypewriterItem } from '@/composer/promptRules';
import type { AppLocale } from '@/i18n/appLocale';
import { useLocaleStore } from '@/i18n/localeStore';
import { useTranslation } from '@/i18n/useTranslation';
import { VeltaConfigApi } from '@/service/api/VeltaConfigApi';
import { getAppEnv } from '@/service/appEnv';
import { transferReqLanguage } from '@/service/clientHeaders';
import { createApiRequest } from '@/service/request';
import { isRecord, trimmedText } from '@/service/utils/unknownValues';
import { useAuthStore } from '@/session/authStore';
import { getAuthCredentials } from '@/session/credentials';

export interface InputPromptItem extends TypewriterItem {
  sortOrder: number;
}

export const INPUT_PROMPTS_CACHE_KEY = '/velta-config/input-prompts';

const PLACEHOLDERS_KEY = 'heroInputPlaceholders';
const PLACEHOLDER_NUMBERS = [1, 2, 3, 4, 5, 6];
const NO_PROMPTS: InputPromptItem[] = [];

const configApi = new VeltaConfigApi(getAppEnv(), createApiRequest(), true);

function readInputPrompts(data: unknown): InputPromptItem[] {
  const items: unknown[] = isRecord(data) && Array.isArray(data.items) ? data.items : [];
  return items
    .filter(isRecord)
    .map(({ promptKey, displayText, prompt, sortOrder }) => ({
      promptKey: trimmedText(promptKey),
      displayText: trimmedText(displayText),
      prompt: trimmedText(prompt) || trimmedText(displayText),
      sortOrder: typeof sortOrder === 'number' && Number.isFinite(sortOrder) ? sortOrder : 0,
    }))
    .filter(({ displayText }) => displayText)
    .sort((a, b) => a.sortOrder - b.sortOrder);
}

export async function getInputPrompts(locale?: AppLocale | null): Promise<InputPromptItem[]> {
  const language = transferReqLanguage(locale ?? useLocaleStore.getState().locale);
  const reply = await configApi.getInputPrompts(language, getAuthCredentials()?.userId);
  const { code, message, data } = isRecord(reply) ? reply : {};
  if (code !== 200) throw new Error(trimmedText(message) || 'get input prompts failed');
  return readInputPrompts(data);
}

function readPlaceholders(lookUp: (key: string, options?: { returnObjects: true }) => unknown): string[] {
  const all = lookUp(PLACEHOLDERS_KEY, { returnObjects: true });
  const texts = Object.entries(isRecord(all) ? all : {})
    .sort(([a], [b]) => Number(a) - Number(b))
    .map(([, text]) => String(text).trim())
    .filter(Boolean);
  if (texts.length > 0) return texts;
  // A missing text comes back as its own key.
  return PLACEHOLDER_NUMBERS.map((number) => trimmedText(lookUp(`${PLACEHOLDERS_KEY}.${number}`))).filter(
    (text) => text && !text.startsWith(`${PLACEHOLDERS_KEY}.`),
  );
}

/** The app's own prompts in the current language. */
export function useHeroPromptPlaceholders(): string[] {
  const { t } = useTranslation('chat');
  return useMemo(() => readPlaceholders(t), [t]);
}

/** What the composer on home types into its empty field: the service's prompts, else the app's own. */
export function useHeroPromptItems(): InputPromptItem[] {
  const userId = useAuthStore((state) => state.userId);
  const locale = useLocaleStore((state) => state.locale);
  const placeholders = useHeroPromptPlaceholders();
  const { data } = useSWR([INPUT_PROMPTS_CACHE_KEY, userId || '0', locale], () => getInputPrompts(locale), {
    fallbackData: NO_PROMPTS,
    revalidateOnFocus: false,
  });
  const own = useMemo(
    () => placeholders.map((text, sortOrder) => ({ promptKey: '', displayText: text, prompt: text, sortOrder })),
    [placeholders],
  );
  return data.length > 0 ? data : own;
}
