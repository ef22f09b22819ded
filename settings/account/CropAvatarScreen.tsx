import clsx from 'clsx';
import { Image } from 'expo-image';
import { useRoute } from 'expo-router';
import { StatusBar } from 'expo-status-bar';
import { useEffect, useState } from 'react';
import {
  ActivityIndicator,
  Image as SystemImage,
  Pressable,
  StyleSheet,
  Text,
  useWindowDimensions,
  View,
} from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { saveAsJpeg } from '@/attachments/saveAsJpeg';
import { showGlobalToast } from '@/service/toast/globalToast';

import { goBackInSettings, SettingsBackButton } from '../kit/SettingsLayout';
import { SETTINGS_HEADER_TOP, settingsHeaderPadding } from '../kit/tokens';
import { useHasLeft } from '../useHasLeft';
import { useAvatarCropStore } from './avatarCropStore';
import { CropFrame } from './CropFrame';
import { cropRectangle, layOutCrop, type Size } from './cropMath';
import { useCropGestures } from './useCropGestures';

const FOOTER_SPACE = 16;
const UNKNOWN_SIZE: Size = { width: 0, height: 0 };

/** Nothing while it is read; the unknown size when the picture cannot be loaded. */
function useNaturalSize(uri: string) {
  const [size, setSize] = useState<Size>();
  useEffect(() => {
    let wanted = true;
    SystemImage.getSize(
      uri,
      (width, height) => setSize({ width, height }),
      () => {
        setSize(UNKNOWN_SIZE);
        if (wanted) showGlobalToast('加载图片失败');
      },
    );
    return () => {
      wanted = false;
    };
  }, [uri]);
  return size;
}

/** The address of the new file; nothing when it could not be made. */
async function cropToJpeg(uri: string, natural: Size, rectangle: ReturnType<typeof cropRectangle>) {
  try {
    // Android may report a large picture smaller than it is, and the rectangle is in the reported pixels.
    return await saveAsJpeg(uri, (picture) => picture.resize(natural).crop(rectangle));
  } catch (error) {
    console.error('[CropAvatar] crop failed:', error);
    return undefined;
  }
}

function Cropper({ uri }: { uri: string }) {
  const insets = useSafeAreaInsets();
  const { width: windowWidth } = useWindowDimensions();
  const [area, setArea] = useState<Size>({ width: windowWidth, height: windowWidth });
  const natural = useNaturalSize(uri);
  const layout = layOutCrop(area, natural ?? UNKNOWN_SIZE);
  const { gesture, boxStyle, readView } = useCropGestures(layout);
  const hasLeft = useHasLeft();
  const [cropping, setCropping] = useState(false);
  const busy = !natural || cropping;

  const finish = async () => {
    if (!natural?.width) return;
    setCropping(true);
    const croppedUri = await cropToJpeg(uri, natural, cropRectangle(layout, readView(), natural));
    // After a success it stays set: the button can still be pressed while the screen slides away.
    if (!croppedUri) setCropping(false);
    if (hasLeft()) return;
    if (!croppedUri) return showGlobalToast('裁剪失败');
    useAvatarCropStore.getState().setCroppedUri(croppedUri);
    goBackInSettings();
  };

  return (
    <View className="flex-1 bg-black" style={{ paddingLeft: insets.left, paddingRight: insets.right }}>
      <StatusBar style="light" />
      <View
        className="flex-row items-center"
        style={[settingsHeaderPadding, { paddingTop: insets.top + SETTINGS_HEADER_TOP }]}
      >
        <View className="flex-1 items-start">
          <SettingsBackButton onPress={goBackInSettings} />
        </View>
        <Text role="heading" className="font-geist-bold text-[17px] text-white">
          裁剪头像
        </Text>
        <View className="flex-1 items-end">
          <Pressable
            role="button"
            disabled={busy}
            onPress={finish}
            className={clsx(
              'h-9 justify-center rounded-full bg-surface px-4',
              busy ? 'opacity-50' : 'active:opacity-70',
            )}
          >
            <Text className="font-geist-bold text-[14px] text-ink">完成</Text>
          </Pressable>
        </View>
      </View>
      {natural ? (
        <GestureDetector gesture={gesture}>
          <View
            testID="crop-area"
            collapsable={false}
            className="flex-1 overflow-hidden"
            onLayout={({
              nativeEvent: {
                layout: { width, height },
              },
            }) => setArea({ width, height })}
          >
            <Animated.View testID="crop-picture" pointerEvents="none" style={boxStyle}>
              <Image
                source={{ uri }}
                accessibilityLabel="裁剪头像"
                contentFit="cover"
                style={StyleSheet.absoluteFill}
              />
            </Animated.View>
            <CropFrame layout={layout} />
          </View>
        </GestureDetector>
      ) : (
        <ActivityIndicator size="large" color="#FFFFFF" className="flex-1" />
      )}
      <Text
        className="text-center font-geist text-[13px] text-white/50"
        style={{ paddingTop: FOOTER_SPACE, paddingBottom: Math.max(insets.bottom, FOOTER_SPACE) + FOOTER_SPACE }}
      >
        双指缩放 · 拖动调整
      </Text>
    </View>
  );
}

export function CropAvatarScreen() {
  // The hook for search parameters would decode the address once too often.
  const { uri } = (useRoute().params ?? {}) as { uri?: unknown };
  return typeof uri === 'string' && uri ? <Cropper key={uri} uri={uri} /> : null;
}
