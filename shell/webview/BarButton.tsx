import type { ReactNode } from 'react';
import { Pressable } from 'react-native';

export interface BarButtonProps {
  label: string;
  icon: ReactNode;
  hitSlop: number;
  onPress: () => void;
  className?: string;
}

export const BarButton = ({ label, icon, hitSlop, onPress, className = '' }: BarButtonProps) => (
  <Pressable
    role="button"
    aria-label={label}
    hitSlop={hitSlop}
    onPress={onPress}
    className={`${className} h-11 w-11 items-center justify-center active:opacity-50`}
  >
    {icon}
  </Pressable>
);
