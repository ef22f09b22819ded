import { fromMarkdown } from 'mdast-util-from-markdown';
import { gfmFromMarkdown } from 'mdast-util-gfm';
import { gfm } from 'micromark-extension-gfm';

import { SAMPLE_ANSWERS } from '../sampleAnswers';
import { type MarkdownNode, parseMdast } from './mdast';

const FIELDS = ['value', 'url', 'alt', 'depth', 'ordered', 'start', 'checked', 'align'] as const;

/** The fields that the chat reads, in a form that both trees share. */
function comparable(node: MarkdownNode, isTopLevel = false): unknown {
  const fields = FIELDS.flatMap((field) => {
    const value = node[field];
    return value === undefined || value === null ? [] : [[field, value]];
  });
  return {
    type: node.type,
    ...Object.fromEntries(fields),
    ...(isTopLevel && { offset: node.position?.start.offset }),
    ...(node.children && { children: node.children.map((child) => comparable(child, node.type === 'root')) }),
  };
}

function judge(text: string): MarkdownNode {
  return fromMarkdown(text, {
    extensions: [gfm({ singleTilde: false })],
    mdastExtensions: [gfmFromMarkdown()],
  }) as MarkdownNode;
}

test.each(Object.entries(SAMPLE_ANSWERS))(
  'gives the published tree at every prefix of the answer "%s"',
  (_name, answer) => {
    for (let end = 0; end <= answer.length; end += 1) {
      const prefix = answer.slice(0, end);
      expect({ end, tree: comparable(parseMdast(prefix)) }).toEqual({ end, tree: comparable(judge(prefix)) });
    }
  },
);
