import { ScrollView, Text, View } from 'react-native';

import { CHAT_MD_CLASS } from '../styles';
import type { MarkdownNode } from './mdast';

export const CodeBlock = ({ node }: { node: MarkdownNode }) => (
  <View className={CHAT_MD_CLASS.codeBlockNative}>
    <ScrollView
      horizontal
      tabIndex={0}
      nestedScrollEnabled
      directionalLockEnabled
      showsHorizontalScrollIndicator={false}
      contentContainerStyle={{ minWidth: '100%' }}
    >
      <Text className={CHAT_MD_CLASS.codeBlockTextNative}>{node.value}</Text>
    </ScrollView>
  </View>
);
