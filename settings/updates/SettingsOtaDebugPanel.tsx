/*
 * Lets a developer see the facts of the running build and run the update steps one at a time:
 * probe the server, check, fetch and restart. Probe, check and fetch go through oneAtATime, which
 * keeps the running action in state, blocks the other buttons and puts the returned Outcome on
 * screen. The snapshot is read again on focus, on request, after a check and after a download that
 * brought something new, so the build card follows the updates module.
 */
import clsx from 'clsx';
import { useFocusEffect } from 'expo-router';
import { type ReactNode, useCallback, useState } from 'react';
import { ActivityIndicator, Pressable, Text, View } from 'react-native';

import { useTranslation } from '@/i18n/useTranslation';

import { SettingsCopyCard } from '../kit/cards';
import { NO_VALUE } from '../kit/tokens';
import { checkForOtaUpdate, fetchOtaUpdate, messageOf, type OtaCheckResult, reloadFromOta } from '../otaUpdates';
import { Button } from './Button';
import {
  getOtaRuntimeSnapshot,
  type OtaManifestProbe,
  type OtaRuntimeSnapshot,
  probeOtaHealth,
  probeOtaManifest,
} from './otaDiagnostics';

const TONES = { neutral: 'text-ink-mute', success: 'text-up', error: 'text-down' };

interface Outcome {
  tone: keyof typeof TONES;
  text: string;
}

type Action = 'probe' | 'check' | 'fetch';

/**
 * Gives each result a tone and a text. Messages for disabled and error are shown as they come from
 * otaUpdates; the other two kinds go through t. After a fetch, available means that the download
 * brought something new.
 */
export function outcomeText(result: OtaCheckResult, t: (key: string) => string): Outcome {
  switch (result.kind) {
    case 'disabled':
      return { tone: 'neutral', text: result.message };
    case 'upToDate':
      return { tone: 'success', text: t('velta_settings_ota_status_up_to_date') };
    case 'available':
      return { tone: 'success', text: t('velta_settings_ota_status_available') };
    case 'error':
      return { tone: 'error', text: result.message };
  }
}

/**
 * The || shows the dash for an empty string too, not just for null or undefined.
 */
export const InfoRow = ({ label, value }: { label: string; value?: string | null }) => (
  <View className="gap-0.5">
    <Text className="font-geist-medium text-[10.5px] uppercase tracking-wide text-ink-mute">{label}</Text>
    <Text selectable className="font-geist text-[13.5px] text-ink">
      {value || NO_VALUE}
    </Text>
  </View>
);

const InfoCard = ({ title, children }: { title: string; children: ReactNode }) => (
  <SettingsCopyCard>
    <View className="gap-3">
      <Text role="heading" className="font-geist-bold text-[15px] text-ink">
        {title}
      </Text>
      {children}
    </View>
  </SettingsCopyCard>
);

function BuildCard({ snapshot, onRefresh }: { snapshot: OtaRuntimeSnapshot; onRefresh: () => void }) {
  const { t } = useTranslation('profile');
  // The keys are translation keys, and their order here is the order of the rows.
  const facts = {
    velta_settings_ota_app_env: snapshot.appEnv,
    velta_settings_ota_api_base: snapshot.apiBaseUrl,
    velta_settings_ota_app_version: snapshot.appVersion,
    velta_settings_ota_native_version: snapshot.nativeAppVersion,
    velta_settings_ota_updates_enabled: t(snapshot.updatesEnabled ? 'velta_settings_ota_yes' : 'velta_settings_ota_no'),
    velta_settings_ota_channel: snapshot.defaultOtaChannel,
    velta_settings_ota_base_url: snapshot.otaBaseUrl,
    velta_settings_ota_manifest_url: snapshot.manifestUrl,
    velta_settings_ota_runtime_version: snapshot.runtimeVersion,
    velta_settings_ota_update_id: snapshot.updateId,
    velta_settings_ota_embedded: t(
      snapshot.isEmbeddedLaunch ? 'velta_settings_ota_embedded_yes' : 'velta_settings_ota_embedded_no',
    ),
    velta_settings_ota_created_at: snapshot.createdAt,
  };
  return (
    <InfoCard title={t('velta_settings_ota_runtime_title')}>
      {/* Changed by hand to see that an update has arrived. */}
      <Text className="font-geist text-[13.5px] text-down">这是一个红色的文字，测试 OTA的</Text>
      {Object.entries(facts).map(([key, value]) => (
        <InfoRow key={key} label={t(key)} value={value} />
      ))}
      <Pressable role="button" hitSlop={8} onPress={onRefresh} className="self-start active:opacity-60">
        <Text className="font-geist-semibold text-[13.5px] text-brand">{t('velta_settings_ota_refresh_snapshot')}</Text>
      </Pressable>
    </InfoCard>
  );
}

/** For developers: the facts of the running build, and each step of an update by itself. */
export function SettingsOtaDebugPanel() {
  const { t } = useTranslation('profile');
  // Passed as a function, so React reads the snapshot for the first render and not again on later
  // ones.
  const [snapshot, setSnapshot] = useState(getOtaRuntimeSnapshot);
  // Stays on screen while other actions run; the next probe replaces it once both results are in.
  const [probed, setProbed] = useState<{ healthStatus: number; manifest: OtaManifestProbe }>();
  const [outcome, setOutcome] = useState<Outcome>();
  const [running, setRunning] = useState<Action>();

  // useFocusEffect runs its callback again when the callback changes. With a new function for each
  // render, a read would set a new object, render and read again without end, so the identity is
  // kept stable.
  const readSnapshot = useCallback(() => setSnapshot(getOtaRuntimeSnapshot()), []);
  useFocusEffect(readSnapshot);

  const probe = async (): Promise<Outcome> => {
    // Both probes turn a failed request into status 0 and don't reject, so one that fails can't
    // hide the other's result.
    const [health, manifest] = await Promise.all([probeOtaHealth(), probeOtaManifest()]);
    setProbed({ healthStatus: health.status, manifest });
    // One failed half is enough for the error: health 200 with manifest 404 gives the error tone
    // and passes both numbers to the text.
    return health.ok && manifest.ok
      ? { tone: 'success', text: t('velta_settings_ota_probe_ok') }
      : { tone: 'error', text: t('velta_settings_ota_probe_fail', { hc: health.status, manifest: manifest.status }) };
  };

  const check = async () => {
    const result = await checkForOtaUpdate();
    readSnapshot();
    return outcomeText(result, t);
  };

  const download = async () => {
    const result = await fetchOtaUpdate();
    if (result.kind === 'available') readSnapshot();
    return outcomeText(result, t);
  };

  // Success ends the running code, so no outcome is set for it; a rejection replaces the waiting
  // text with its message.
  const restart = () => {
    setOutcome({ tone: 'neutral', text: t('velta_settings_ota_reloading') });
    reloadFromOta().catch((error: unknown) => setOutcome({ tone: 'error', text: messageOf(error) }));
  };

  // Builds the button props for one action. While check runs, its own button gets loading and the
  // other two get disabled, and Button blocks presses in both cases.
  const oneAtATime = (action: Action, run: () => Promise<Outcome>) => ({
    loading: running === action,
    disabled: running !== undefined && running !== action,
    onPress: async () => {
      setRunning(action);
      setOutcome(undefined);
      // A run must resolve with an Outcome even when its step fails; a rejection would skip the
      // next line and leave running set, with the buttons blocked.
      setOutcome(await run());
      setRunning(undefined);
    },
  });

  return (
    <View className="gap-4">
      <BuildCard snapshot={snapshot} onRefresh={readSnapshot} />
      <View className="gap-2.5">
        <Button text={t('velta_settings_ota_probe_server')} {...oneAtATime('probe', probe)} />
        <Button text={t('velta_settings_ota_check')} {...oneAtATime('check', check)} />
        <Button text={t('velta_settings_ota_fetch')} {...oneAtATime('fetch', download)} />
        <Button
          text={t('velta_settings_ota_reload')}
          disabled={!snapshot.updatesEnabled || running !== undefined}
          onPress={restart}
        />
      </View>
      {outcome && (
        <Text role="status" className={clsx('font-geist text-[13.5px] leading-5', TONES[outcome.tone])}>
          {outcome.text}
        </Text>
      )}
      {probed && (
        <InfoCard title={t('velta_settings_ota_probe_result')}>
          <InfoRow label={t('velta_settings_ota_health')} value={`/hc → HTTP ${probed.healthStatus}`} />
          <InfoRow
            label={t('velta_settings_ota_manifest_preview', { status: probed.manifest.status })}
            value={probed.manifest.preview}
          />
        </InfoCard>
      )}
      {running && <ActivityIndicator color="#86868B" />}
      <Text className="font-geist text-[12px] leading-[18px] text-ink-mute">{t('velta_settings_ota_hint')}</Text>
    </View>
  );
}
