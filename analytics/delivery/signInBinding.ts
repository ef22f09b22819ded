import { type AcqTouch, buildAcqProfileProps, buildFirstTouchProfileProps } from '../acquisition';
import { sensorsLogWithLoginUserSource } from '../funnelSenders';
import {
  getCachedInstallAttribution,
  type InstallAttribution,
  registerInstallAttributionSuperProperties,
} from './installAttribution';
import { getPendingInviteCode } from './inviteCode';
import {
  log2sensors,
  registerSuperProperties,
  sensorsLoginNative,
  sensorsProfileSetNative,
  sensorsProfileSetOnceNative,
} from './sensorsClient';

/** An invitation counts before whatever brought the install. */
function loginSource(inviteCode: string, attribution: InstallAttribution | null) {
  if (inviteCode) return { channelId: 'user_share', channelName: 'referral' };
  const { mediaSource, campaign } = attribution ?? {};
  return { channelId: mediaSource || 'app', channelName: campaign || mediaSource || 'native' };
}

/** Ties the invite code and the origin of the install to whoever has signed in, and gives the code. */
export async function bindSensorsAfterNativeLogin(userId: string, inviteCode?: string | null): Promise<string> {
  sensorsLoginNative(userId);
  const code = (inviteCode || (await getPendingInviteCode())).trim();
  if (code) sensorsProfileSetOnceNative({ invitation_code: code });

  const attribution = await getCachedInstallAttribution();
  registerInstallAttributionSuperProperties(attribution);
  const source = loginSource(code, attribution);
  const properties = {
    invite_code: code,
    source_id: source.channelId,
    source_name: source.channelName,
    ...(attribution?.mediaSource && { install_media_source: attribution.mediaSource }),
    ...(attribution?.campaign && { install_campaign: attribution.campaign }),
  };
  sensorsLogWithLoginUserSource(source, properties, sensorsProfileSetNative, log2sensors);
  return code;
}

export function bindNativeAcqProfile(first?: AcqTouch | null, last?: AcqTouch | null) {
  const acquisition = buildAcqProfileProps(first, last);
  if (Object.keys(acquisition).length === 0) return;
  sensorsProfileSetNative(acquisition);
  registerSuperProperties(acquisition);
  const firstTouch = buildFirstTouchProfileProps(first);
  if (Object.keys(firstTouch).length > 0) sensorsProfileSetOnceNative(firstTouch);
}
