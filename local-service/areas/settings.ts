import { data, done } from '../replies';
import type { Call } from '../router';
import type { ServiceParts } from '../serviceParts';
import type { StartValue } from '../serviceState';
import { accountData, callingUser, PRO_USER, startUser } from './accounts';
import { refuseOthers } from './profile';

type Settings = Record<string, string>;

const APP_SETTINGS: Settings = {
  country: 'US',
  'apiCode.EN.1010002': 'Too many codes were sent. Please try again later.',
  'apiCode.ZH-CN.1010002': '验证码发送过于频繁，请稍后再试',
  'apiCode.ZH-TW.1010002': '驗證碼發送過於頻繁，請稍後再試',
};

const AGREED: Settings = { 'velta.privacy.policy.agree': 'true' };

const settingsData = (start: StartValue) => ({
  app: start('appSettings', APP_SETTINGS),
  ofUsers: new Map([
    [startUser(start).userId, start<Settings>('settings', { ...AGREED })],
    [PRO_USER.userId, { ...AGREED, 'velta.pro.visible': 'true', 'velta.pro.enabled': 'true' }],
  ]),
});

const entries = (settings: Settings) => Object.entries(settings).map(([key, value]) => ({ key, value }));

/** Settings of the app and of each user, and the newest version. */
export function settings({ routes, state }: ServiceParts) {
  const accounts = state.part(accountData);
  const known = state.part(settingsData);

  function settingsOf({ headers, params }: Call): Settings {
    const user = callingUser(accounts(), headers);
    refuseOthers(user, params.userId);
    const found = known().ofUsers.get(user.userId) ?? {};
    known().ofUsers.set(user.userId, found);
    return found;
  }

  routes.signed('GET /configuration/api/settings', () => data(entries(known().app)));

  routes.signed('GET /configuration/api/users/:userId/settings', (call) => data(entries(settingsOf(call))));

  routes.signed('POST /configuration/api/users/:userId/settings', (call) => {
    settingsOf(call)[String(call.body.key)] = String(call.body.value);
    return done();
  });

  routes.signed('GET /configuration/api/versions/latest', ({ headers }) =>
    data({ newVersion: headers.appversion, hasUpdate: false }),
  );
}
