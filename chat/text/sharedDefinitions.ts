import type { Env } from 'markdown-it';

import { fencedBlocks } from './blockStructure';
import { parser } from './markdown/parser';
import type { ContentSegment } from './markers';

/** The link definitions of a text, each as a line that defines it again. */
function definitionsOf(text: string): string[] {
  if (!text.includes(']:')) return [];
  const env: Env = {};
  parser.parse(text, env);
  return Object.entries(env.references ?? {}).map(
    ([label, { href }]) => `[${label}]: <${href.replace(/[<>\\&]/g, '\\$&')}>`,
  );
}

/** The texts between cards are parsed one by one, but the sources at the end of an answer serve all of them. */
export function withSharedDefinitions(segments: ContentSegment[]): ContentSegment[] {
  if (segments.length < 2) return segments;
  const lines = segments.flatMap((segment) => (segment.kind === 'text' ? definitionsOf(segment.value) : []));
  if (lines.length === 0) return segments;
  return segments.map((segment) =>
    segment.kind === 'text' && segment.value.includes('[') && !fencedBlocks(segment.value).open
      ? { kind: 'text', value: `${segment.value}\n\n${lines.join('\n')}` }
      : segment,
  );
}
