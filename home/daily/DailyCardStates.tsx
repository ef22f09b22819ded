import { Text, View } from 'react-native';

import { DAILY_ACTIONS_GAP, DAILY_ACTIONS_MARGIN_TOP, DAILY_ACTIONS_ROW_BREAK, resolveDailyAccent } from './colors';
import { DailyCardFooter } from './DailyCardFooter';
import { DailyCardShell } from './DailyCardShell';

const Block = ({ width, height }: { width: number | `${number}%`; height: number }) => (
  <View className="rounded-full bg-black/5" style={{ width, height }} />
);

export function DailyCardsLoadingCard({ onPrev, onNext }: { onPrev: () => void; onNext: () => void }) {
  const { accent } = resolveDailyAccent('');
  return (
    <DailyCardShell footer={<DailyCardFooter total={1} index={0} accent={accent} onPrev={onPrev} onNext={onNext} />}>
      <View testID="daily-skeleton" aria-hidden className="min-h-[248px] p-4" style={{ pointerEvents: 'none' }}>
        <View className="mb-5 flex-row justify-between">
          <Block width={92} height={24} />
          <Block width={52} height={26} />
        </View>
        <View className="gap-2.5">
          <Block width="78%" height={20} />
          <Block width="100%" height={12} />
          <Block width="94%" height={12} />
          <Block width="62%" height={12} />
        </View>
        <View className="flex-row flex-wrap" style={{ marginTop: DAILY_ACTIONS_MARGIN_TOP, gap: DAILY_ACTIONS_GAP }}>
          <Block width={124} height={36} />
          <View style={DAILY_ACTIONS_ROW_BREAK} />
          <Block width={148} height={36} />
          <Block width={132} height={36} />
        </View>
      </View>
    </DailyCardShell>
  );
}

export const DailyCardEmptyContent = ({ message }: { message: string }) => (
  <View className="min-h-[164px] items-center justify-center p-4">
    <Text className="text-center font-geist text-[16px] text-ink-mute">{message}</Text>
  </View>
);

export const DailyCardsEmptyCard = ({ message }: { message: string }) => (
  <DailyCardShell>
    <DailyCardEmptyContent message={message} />
  </DailyCardShell>
);
