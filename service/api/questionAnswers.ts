import { parseJson } from '../utils/unknownValues';

/** An answer to a question of the question service; several choices make a list. */
export interface ConfigurationQuestionAnswer {
  questionId: string | number;
  answer: string | string[];
}

/** How a question wants to be shown. Screens read the members they know. */
export type ConfigurationQuestionUiSchema = Record<string, unknown> | unknown[];

export function parseConfigurationQuestionUiSchema(text?: string | null): ConfigurationQuestionUiSchema | null {
  const schema = parseJson(text);
  return typeof schema === 'object' ? (schema as ConfigurationQuestionUiSchema | null) : null;
}

/** The service keeps every answer as one text. */
export const serializeConfigurationQuestionAnswer = <T>(answer: T) =>
  Array.isArray(answer) ? JSON.stringify(answer) : answer;

export function parseConfigurationQuestionAnswerValue(text?: string | null): string | string[] {
  if (!text?.trim()) return '';
  const value = parseJson(text);
  return Array.isArray(value) ? value.map(String) : text;
}
