/** @jest-environment jsdom */
import { ALI_CAPTCHA_VELTA } from '@/service/utils/constants';

import { createAliyunCaptchaHtml } from './captchaPage';

jest.mock('expo-constants', () => ({
  default: {
    expoConfig: {
      extra: {
        captchaScriptUrl: 'https://captcha.example/a.js?</script><b>',
        captchaPrefix: 'prefix-1',
        captchaSceneId: 'scene-1',
        captchaLogoUrl: 'https://velta.example/logo.png',
      },
    },
  },
}));

interface VendorOptions {
  captchaVerifyCallback(token: string): unknown;
  onBizResultCallback(passed: boolean): void;
  getInstance(instance: object): void;
  onClose(): void;
  onError(): void;
}

const page = window as unknown as Record<string, unknown>;
const messages: Record<string, unknown>[] = [];
const results = () => messages.filter(({ type }) => type !== 'bridge-status');
const phases = () => messages.flatMap(({ phase }) => phase ?? []);
let options: VendorOptions | undefined;
const initialised = jest.fn((given: VendorOptions) => {
  options = given;
});
const clicked = jest.fn();
const vendorScript = () => document.querySelector<HTMLScriptElement>('script[src]')!;

function open(locale = 'en') {
  const html = createAliyunCaptchaHtml(locale);
  document.open();
  document.write(html);
  document.close();
  document.getElementById('captcha-button')!.addEventListener('click', clicked);
  return html;
}

beforeEach(() => {
  jest.useFakeTimers();
  messages.length = 0;
  options = undefined;
  page.ReactNativeWebView = { postMessage: (text: string) => messages.push(JSON.parse(text)) };
  page.initAliyunCaptcha = initialised;
  page.innerWidth = 320;
});

test('a solved captcha: opened once, one final result', () => {
  open('zh-Hant');
  vendorScript().dispatchEvent(new Event('load'));
  expect(initialised).toHaveBeenCalledWith(
    expect.objectContaining({ SceneId: 'scene-1', prefix: 'prefix-1', language: 'tw', rem: 320 / 375 }),
  );
  options!.getInstance({});
  jest.advanceTimersByTime(20);
  expect(clicked).toHaveBeenCalledTimes(1);
  document.body.click();
  expect(clicked).toHaveBeenCalledTimes(1);
  jest.advanceTimersByTime(320);
  expect(phases()).toEqual(['script-loaded', 'sdk-ready', 'captcha-opening', 'captcha-visible']);
  expect(options!.captchaVerifyCallback('token-1')).toEqual({ captchaResult: true, bizResult: true });
  options!.onClose();
  expect(results()).toEqual([{ ok: true, securityToken: 'token-1' }]);
});

test.each<[string, () => void]>([
  ['captcha_user_closed', () => options!.onClose()],
  ['captcha_sdk_error', () => options!.onError()],
  ['captcha_biz_failed', () => options!.onBizResultCallback(false)],
])('%s', (message, happen) => {
  open();
  vendorScript().dispatchEvent(new Event('load'));
  happen();
  expect(results()).toEqual([{ ok: false, message }]);
});

test('a script that can not be loaded, and a page that has lost its parts', () => {
  open();
  vendorScript().dispatchEvent(new Event('error'));
  jest.advanceTimersByTime(10_000);
  expect(messages).toEqual([{ ok: false, message: 'captcha_script_error' }]);

  messages.length = 0;
  open();
  document.getElementById('captcha-element')!.remove();
  vendorScript().dispatchEvent(new Event('load'));
  jest.advanceTimersByTime(1000);
  expect(results()).toEqual([{ ok: false, message: 'captcha_init_failed' }]);
  expect(initialised).not.toHaveBeenCalled();
});

test.each([
  [
    200,
    'window.initAliyunCaptcha = window.laterCaptcha',
    ['script-tag-timeout-fallback-xhr', 'script-loaded-xhr', 'sdk-ready'],
    [],
  ],
  [404, '', ['script-tag-timeout-fallback-xhr'], [{ ok: false, message: 'captcha_script_xhr_error' }]],
])('a silent script tag is followed by a fetch, answered with %s', (status, responseText, expected, final) => {
  delete page.initAliyunCaptcha;
  page.laterCaptcha = initialised;
  page.XMLHttpRequest = class {
    readyState = 4;
    status = status;
    responseText = responseText;
    onreadystatechange = () => {};
    open() {}
    send() {
      this.onreadystatechange();
    }
  };
  open();
  jest.advanceTimersByTime(5999);
  expect(messages).toEqual([]);
  jest.advanceTimersByTime(1);
  expect(phases()).toEqual(expected);
  expect(results()).toEqual(final);
});

test('neither an early tap nor a script that loads without a word keeps the captcha closed', () => {
  open();
  jest.advanceTimersByTime(6000);
  expect(phases()).toEqual(['sdk-ready']);
  document.body.click();
  clicked.mockClear();
  options!.getInstance({});
  jest.advanceTimersByTime(20);
  expect(clicked).toHaveBeenCalledTimes(1);
});

test('no setting can end the script element that it stands in', () => {
  expect(open().match(/<\/script/g)).toHaveLength(1);
  expect(vendorScript().getAttribute('src')).toBe('https://captcha.example/a.js?</script><b>');
});

test('a build without a scene has no page', () => {
  const scene = jest.replaceProperty(ALI_CAPTCHA_VELTA, 'scene_id', '');
  expect(createAliyunCaptchaHtml('en')).toBe('');
  scene.restore();
});
