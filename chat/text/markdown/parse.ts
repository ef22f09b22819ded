import type { TextSegment } from '../growingText';
import { completeLastBlock } from '../streamingText';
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

interface TextSource {
  isUser?: boolean;
  /** The segment that the text is of. */
  segment?: TextSegment;
}

/** The tree of a text that may be growing. One that cannot be parsed keeps the tree shown before. */
export function useStaleParsedAst(
  text: string,
  isStreaming: boolean,
  { isUser, segment }: TextSource = {},
): MarkdownRoot {
  const { ast } = useSuccessive<StreamingFrame>([text, isStreaming, isUser], (previous = NOTHING_PARSED) => {
    // A question is short, and always read whole.
    const frame =
      isStreaming && !isUser
        ? parseStreamingMarkdownFrame(text, previous.cache, previous.ast, segment)
        : { ast: safeParseMarkdown(isStreaming ? completeLastBlock(text) : text, { isUser }), cache: EMPTY_CACHE };
    const isLost = frame.ast.children.length === 0 && text.trim() !== '';
    return isLost ? { ast: previous.ast, cache: frame.cache } : frame;
  });
  return ast;
}
