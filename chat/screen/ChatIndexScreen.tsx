import { HeaderHeightContext } from 'expo-router/react-navigation';
import { StatusBar } from 'expo-status-bar';
import { use, useRef, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { KeyboardGestureArea } from 'react-native-keyboard-controller';

import { AccountChip } from '@/brokers/ui/AccountChip';
import { NEW_CHAT_COMPOSER } from '@/chat/engine/chatStores';
import { readDraftText, useDraftText, writeDraftText } from '@/composer/chatDrafts';
import { CHAT_INPUT_NATIVE_ID, usePromptInputHeight } from '@/composer/promptInputInsets';
import { PromptInput } from '@/composer/StickyPromptInput';
import { useVoiceInputMock } from '@/composer/voice/useVoiceInput';
import { useContentFrame } from '@/shell/ui-kit/contentFrame';

import { ChatKeyboardRoot } from './ChatKeyboardRoot';
import { ChatWelcomeHero } from './ChatWelcomeHero';
import { useVerticalBarTopInset } from './scroll/insets';
import { homeChatAttachmentKey, useStartChatWithMessage } from './sending/useStartChatWithMessage';
import { useDismissKeyboardOnScreenBlur } from './useDismissKeyboardOnScreenBlur';

const getInputValue = () => readDraftText(NEW_CHAT_COMPOSER);
const setInputValue = (text: string) => writeDraftText(NEW_CHAT_COMPOSER, text);

/** A new chat before its first question. */
export function ChatIndexScreen() {
  useDismissKeyboardOnScreenBlur();
  const headerHeight = use(HeaderHeightContext) ?? 0;
  const topInset = useVerticalBarTopInset() ?? headerHeight;
  const [composerHeight, onMeasuredHeight] = usePromptInputHeight('chatHero');
  const { width, left } = useContentFrame();

  const inputValue = useDraftText(NEW_CHAT_COMPOSER);
  const voice = useVoiceInputMock({ getInputValue, setInputValue, transport: 'ws', entry: 'chat_input' });
  const startChatWithMessage = useStartChatWithMessage();
  const isStarting = useRef(false);
  const [disableSendOnly, setDisableSendOnly] = useState(false);

  async function start() {
    if (isStarting.current) return;
    isStarting.current = true;
    setDisableSendOnly(true);
    await startChatWithMessage(getInputValue()).catch((error: unknown) =>
      console.error('[chat] a chat could not be started', error),
    );
    isStarting.current = false;
    setDisableSendOnly(false);
  }

  return (
    <View className="flex-1 bg-page">
      <StatusBar style="dark" />
      <ChatKeyboardRoot headerHeight={headerHeight}>
        <KeyboardGestureArea interpolator="ios" textInputNativeID={CHAT_INPUT_NATIVE_ID} style={{ flex: 1 }}>
          <ScrollView
            scrollEnabled={false}
            bounces={false}
            keyboardShouldPersistTaps="handled"
            keyboardDismissMode="interactive"
            showsVerticalScrollIndicator={false}
            contentContainerStyle={{
              flexGrow: 1,
              justifyContent: 'center',
              width,
              marginLeft: left,
              paddingTop: topInset,
              paddingBottom: composerHeight,
            }}
          >
            <ChatWelcomeHero />
          </ScrollView>
        </KeyboardGestureArea>
        <PromptInput
          variant="reply"
          nativeID={CHAT_INPUT_NATIVE_ID}
          attachChatKey={homeChatAttachmentKey}
          onMeasuredHeight={onMeasuredHeight}
          prepend={<View>{voice.voicePhase === 'idle' && <AccountChip scope="home" />}</View>}
          value={inputValue}
          onChangeText={setInputValue}
          onSend={() => void start()}
          disableSendOnly={disableSendOnly}
          {...voice}
        />
      </ChatKeyboardRoot>
    </View>
  );
}
