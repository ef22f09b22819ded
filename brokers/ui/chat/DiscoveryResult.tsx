import { Text, View } from 'react-native';

import { useBrokerCopy, useUserCallName } from '../../core/accounts';
import type { DiscoveryCard, HoldingsStats } from '../../core/discoveryCards';
import { formatRatioPercent, MISSING_VALUE } from '../../core/format';
import { trackBroker, trackBrokerId, trackCardKind } from '../../core/tracking';
import { BrokerButton } from '../atoms/BrokerButton';
import { BrokerLogo } from '../atoms/BrokerLogo';
import { useReportOnce } from '../atoms/impressions';
import { type ToneName, useBrokerTone } from '../atoms/tone';
import { ToneText } from '../atoms/ToneText';
import { InsertCard } from './InsertCard';

const BOLD_RUN = /\*\*([^*]+)\*\*/;

// Splitting puts what the marks hold at the odd places.
const withBoldRuns = (text: string) =>
  text.split(BOLD_RUN).map((piece, at) =>
    at % 2 ? (
      <Text key={at} className="font-geist-bold">
        {piece}
      </Text>
    ) : (
      piece
    ),
  );

function CardPill({ label, color, fill }: { label: string; color: ToneName; fill: ToneName }) {
  const { tone } = useBrokerTone();
  return (
    <View className="rounded-full px-2.5 py-1" style={{ backgroundColor: tone[fill] }}>
      <ToneText tone={color} numberOfLines={1} className="font-geist-semibold text-[11px]">
        {label}
      </ToneText>
    </View>
  );
}

export function DiscoveryCardBody({ card, onWhy }: { card: DiscoveryCard; onWhy?: () => void }) {
  const t = useBrokerCopy();
  const callName = useUserCallName();
  return (
    <View className="gap-2">
      <View className="flex-row items-start justify-between gap-3">
        {card.typeLabel ? <CardPill label={card.typeLabel} color="live" fill="liveSoft" /> : <View />}
        <View className="shrink flex-row flex-wrap justify-end gap-1.5">
          {card.tickers.map(({ symbol }, at) => (
            <CardPill key={at} label={symbol} color="sub" fill="chip" />
          ))}
        </View>
      </View>
      <ToneText className="font-geist-bold text-[16px] leading-[22px]">{card.title}</ToneText>
      <ToneText tone="sub" className="font-geist text-[14px] leading-[21px]">
        {withBoldRuns(card.body.split('{name}').join(callName))}
      </ToneText>
      {card.delay_note ? (
        <ToneText tone="mute" className="font-geist text-[11.5px]">
          {card.delay_note}
        </ToneText>
      ) : null}
      {onWhy && card.question ? (
        <View className="mt-1 items-start">
          <BrokerButton compact label={card.askLabel || t('diag.why')} onPress={onWhy} />
        </View>
      ) : null}
    </View>
  );
}

const StatTile = ({ name, value }: { name: string; value: string }) => (
  <View className="flex-1 gap-1 rounded-xl bg-sunken p-2.5">
    <ToneText tone="mute" numberOfLines={1} className="font-geist text-[11.5px]">
      {name}
    </ToneText>
    <ToneText tabular className="font-geist-bold text-[13px]">
      {value}
    </ToneText>
  </View>
);

interface DiscoveryResultProps {
  broker: string;
  /** The account's name. */
  label: string;
  stats?: HoldingsStats;
  /** A reading can end with nothing to point out. */
  card?: DiscoveryCard;
  onWhy: () => void;
  /** The card is reported as seen once for this key. */
  trackKey?: string;
}

export function DiscoveryResult({ broker, label, stats, card, onWhy, trackKey }: DiscoveryResultProps) {
  const t = useBrokerCopy();
  const { tone } = useBrokerTone();
  const about = { broker_id: trackBrokerId(broker), card_kind: trackCardKind(card?.kind), placement: 'chat' };
  useReportOnce(card && trackKey ? `diag:${trackKey}` : null, () => trackBroker('diag_card_impression', about));

  function askWhy() {
    trackBroker('diag_card_action', { ...about, action: 'why' });
    onWhy();
  }

  const largest = stats?.largest;
  return (
    <InsertCard>
      <View className="flex-row items-center gap-2">
        <BrokerLogo broker={broker} size={24} />
        <ToneText className="shrink font-geist-semibold text-[14px]">{t('diag.done', { name: label })}</ToneText>
      </View>
      {(stats || card) && (
        <View className="flex-row gap-2">
          <StatTile name={t('diag.holdings')} value={t('diag.holdingsValue', { n: stats?.position_count ?? 0 })} />
          <StatTile
            name={t('diag.largest')}
            value={largest ? `${largest.symbol} ${formatRatioPercent(largest.weight)}` : MISSING_VALUE}
          />
          <StatTile name={t('diag.cash')} value={formatRatioPercent(stats?.cash_ratio)} />
        </View>
      )}
      {card && (
        <>
          <View className="h-px" style={{ backgroundColor: tone.divider }} />
          <DiscoveryCardBody card={card} onWhy={askWhy} />
        </>
      )}
    </InsertCard>
  );
}
