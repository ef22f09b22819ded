import { useSuccessive } from '../useSuccessive';
import type { MarkdownRoot } from './mdast';
import {
  EMPTY_AST,
  EMPTY_CACHE,
  parseStreamingMarkdownFrame,
  safeParseMarkdown,
  type StreamingFrame,
} from './streamingParse';

export * from './streamingParse';

const NOTHING_PARSED: StreamingFrame = { ast: EMPTY_AST, cache: EMPTY_CACHE };

/** The tree of a text that may be growing. One that cannot be parsed keeps the tree shown before. */
export function useStaleParsedAst(text: string, isStreaming: boolean): MarkdownRoot {
  const { ast } = useSuccessive<StreamingFrame>([text, isStreaming], (previous = NOTHING_PARSED) => {
    const frame = isStreaming
      ? parseStreamingMarkdownFrame(text, previous.cache, previous.ast)
      : { ast: safeParseMarkdown(text), cache: EMPTY_CACHE };
    const isLost = frame.ast.children.length === 0 && text.trim() !== '';
    return isLost ? { ast: previous.ast, cache: frame.cache } : frame;
  });
  return ast;
}
