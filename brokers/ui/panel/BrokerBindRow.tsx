import { ActivityIndicator, View } from 'react-native';

import { useBrokerCopy } from '../../core/accounts';
import type { LinkableBroker } from '../../core/brokers';
import { accessLabel } from '../../core/labels';
import { trackBrokerCta } from '../../core/tracking';
import { bindBroker } from '../actions';
import { BrokerButton } from '../atoms/BrokerButton';
import { BrokerLogo } from '../atoms/BrokerLogo';
import { NameRow } from '../atoms/NameRow';
import { useBrokerTone } from '../atoms/tone';
import { ToneText } from '../atoms/ToneText';
import { type BrokerEntryContext, useIsAnyAuthorizing, useIsAuthorizing } from '../brokerUiStore';
import { ENTRY_POINT } from '../entryPoint';

interface BrokerBindRowProps {
  meta: LinkableBroker;
  ctx: BrokerEntryContext;
  onBound?: () => void;
}

export function BrokerBindRow({ meta, ctx, onBound }: BrokerBindRowProps) {
  const t = useBrokerCopy();
  const { tone } = useBrokerTone();
  const isWaiting = useIsAuthorizing(meta.id);
  const isAnyWaiting = useIsAnyAuthorizing();

  async function connect() {
    const page = ctx.entry === 'mine' ? 'my_accounts' : 'broker_bind_panel';
    trackBrokerCta(page, 'btn_broker_bind', { entry_point: ENTRY_POINT[ctx.entry], broker_id: meta.id });
    if (await bindBroker(meta.id, ctx)) onBound?.();
  }

  return (
    <View role="group" aria-label={meta.name} className="flex-row items-center gap-3 py-2.5">
      <BrokerLogo broker={meta.id} size={40} />
      <NameRow
        end={
          isWaiting ? (
            <View className="flex-row items-center gap-1.5">
              <ActivityIndicator size="small" color={tone.mute} />
              <ToneText tone="mute" className="font-geist-medium text-[12.5px]">
                {t('panel.authorizing')}
              </ToneText>
            </View>
          ) : (
            <BrokerButton compact label={t('panel.bind')} disabled={isAnyWaiting} onPress={connect} />
          )
        }
      >
        <View className="gap-0.5">
          <ToneText numberOfLines={1} className="font-geist-bold text-[14.5px]">
            {meta.name}
          </ToneText>
          <ToneText
            tone={meta.access === 'trade' && !isWaiting ? 'live' : 'mute'}
            numberOfLines={2}
            className="font-geist text-[12px]"
          >
            {isWaiting ? t('panel.waiting', { name: meta.name }) : accessLabel(t, meta)}
          </ToneText>
        </View>
      </NameRow>
    </View>
  );
}
