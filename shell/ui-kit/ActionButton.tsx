import clsx from 'clsx';
import { Pressable, Text } from 'react-native';

interface ActionButtonProps {
  label: string;
  onPress: () => void;
  /** Stands beside a more important button. */
  quiet?: boolean;
}

export const ActionButton = ({ label, onPress, quiet = false }: ActionButtonProps) => (
  <Pressable
    role="button"
    onPress={onPress}
    className={clsx(
      'h-12 w-full max-w-72 items-center justify-center rounded-2xl',
      quiet ? 'bg-sunken active:opacity-70' : 'bg-action active:opacity-80',
    )}
  >
    <Text className={clsx('font-geist-semibold text-[15px]', quiet ? 'text-ink' : 'text-white')}>{label}</Text>
  </Pressable>
);
