import { useIsDarkMode } from '@/shell/ui-kit/theme';

const light = {
  ink: '#292D36',
  sub: '#5C6370',
  mute: '#8A8F9C',
  card: '#FFFFFF',
  border: '#EEF0F4',
  divider: 'rgba(0,0,0,0.06)',
  live: '#8A65B3',
  liveSoft: '#F2ECFA',
  paper: '#6389BA',
  paperSoft: '#EBF1FC',
  danger: '#E03535',
  dangerSoft: 'rgba(224,53,53,0.08)',
  btn: '#000000',
  btnText: '#FFFFFF',
  chip: 'rgba(0,0,0,0.055)',
};

const dark: typeof light = {
  ink: '#E6E9F0',
  sub: '#BAC1CE',
  mute: '#8A909C',
  card: '#272A31',
  border: '#30343D',
  divider: 'rgba(255,255,255,0.08)',
  live: '#C6A5E5',
  liveSoft: '#32263F',
  paper: '#A0B6D7',
  paperSoft: '#263347',
  danger: '#FF6B6B',
  dangerSoft: 'rgba(255,107,107,0.12)',
  btn: '#FFFFFF',
  btnText: '#000000',
  chip: 'rgba(255,255,255,0.08)',
};

export const BROKER_TONE = { light, dark };

export type ToneName = keyof typeof light;

export function useBrokerTone() {
  const isDark = useIsDarkMode();
  return { tone: isDark ? dark : light, isDark };
}
