import { Text, View } from 'react-native';

const COLORS = {
  light: {
    line: 'rgba(0,0,0,0.07)',
    live: { fill: '#F2ECFA', text: '#8864AD' },
    paper: { fill: '#EBF1FC', text: '#6D85AF' },
  },
  dark: {
    line: 'rgba(255,255,255,0.1)',
    live: { fill: '#32263F', text: '#C6A5E5' },
    paper: { fill: '#263347', text: '#A0B6D7' },
  },
} as const;

interface AccountSwitchDividerProps {
  kind: 'live' | 'paper';
  label: string;
  isDark: boolean;
}

/** Marks the place in a conversation from which another brokerage account counts. */
export function AccountSwitchDivider({ kind, label, isDark }: AccountSwitchDividerProps) {
  const colors = COLORS[isDark ? 'dark' : 'light'];
  const pill = colors[kind];
  const line = <View className="h-px min-w-3 flex-1" style={{ backgroundColor: colors.line }} />;
  return (
    <View accessible accessibilityRole="text" className="my-3 flex-row items-center gap-[10px]">
      {line}
      <View className="shrink rounded-[4px] px-2 py-[2px]" style={{ backgroundColor: pill.fill }}>
        <Text numberOfLines={1} className="text-[11px] leading-[18px]" style={{ color: pill.text }}>
          {label}
        </Text>
      </View>
      {line}
    </View>
  );
}
