import { Text, View } from 'react-native';

export default function Start() {
  return (
    <View className="flex-1 items-center justify-center bg-white">
      <Text role="heading" className="text-2xl text-brand">
        Velta
      </Text>
    </View>
  );
}
