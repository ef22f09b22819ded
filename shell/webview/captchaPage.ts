import { ALI_CAPTCHA, ALI_CAPTCHA_VELTA } from '@/service/utils/constants';

const LANGUAGES: Record<string, string> = { 'zh-Hans': 'cn', 'zh-Hant': 'tw' };

/** The page counts as one of the captcha's own host, or the vendor's script would refuse to run in it. */
export const captchaBaseUrl = () => /^https?:\/\/[^/?#]+/i.exec(ALI_CAPTCHA.script)?.[0];

/** A value as it may stand inside a script element: nothing in it can end the element. */
const scriptValue = (value: unknown) =>
  JSON.stringify(value).replace(/[<\u2028\u2029]/g, (sign) => `\\u${sign.charCodeAt(0).toString(16).padStart(4, '0')}`);

const attributeValue = (text: string) => text.replace(/&/g, '&amp;').replace(/"/g, '&quot;').replace(/</g, '&lt;');

/** The vendor's checkbox takes real taps only. So its icon gets a larger area, up to the vendor's logo at the right. */
const STYLE = `
html, body { width: 100%; height: 100%; margin: 0; overflow: hidden; background: transparent; }
#captcha-element { position: fixed; left: 50%; top: 50%; width: 300px; height: 44px; margin: -22px 0 0 -150px; opacity: 0; pointer-events: none; }
#captcha-button { position: absolute; width: 1px; height: 1px; padding: 0; border: 0; overflow: hidden; clip: rect(0 0 0 0); }
#aliyunCaptcha-checkbox-wrapper, #aliyunCaptcha-checkbox-body { position: relative; }
#aliyunCaptcha-checkbox-icon { position: static !important; }
#aliyunCaptcha-checkbox-icon::after { content: ""; position: absolute; z-index: 1; top: 0; right: 38px; bottom: 0; left: 0; }
`;

/** Runs inside the page, with `config` in reach. It loads the vendor's script, opens the captcha and reports to the app. */
const PAGE_SCRIPT = `
var retries = 0, started = false, hasInstance = false, done = false, opened = false;

function post(message) {
  try { if (window.ReactNativeWebView) window.ReactNativeWebView.postMessage(JSON.stringify(message)); } catch (error) {}
}
function status(phase) { post({ type: 'bridge-status', phase: phase }); }
function finish(message) { if (!done) { done = true; post(message); } }
function fail(message) { finish({ ok: false, message: message }); }
function vendorReady() { return typeof window.initAliyunCaptcha === 'function'; }

function openCaptcha() {
  var trigger = document.getElementById('captcha-button');
  if (opened || !trigger) return;
  // A tap that comes before the vendor's instance opens nothing, and must not count.
  opened = hasInstance;
  trigger.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true }));
}

function initialise() {
  if (started || !vendorReady()) return;
  status('sdk-ready');
  if (!document.getElementById('captcha-element') || !document.getElementById('captcha-button')) {
    if (retries >= 10) return fail('captcha_init_failed');
    retries += 1;
    setTimeout(initialise, 100);
    return;
  }
  retries = 0;
  started = true;
  window.initAliyunCaptcha({
    SceneId: config.sceneId,
    prefix: config.prefix,
    mode: 'popup',
    element: '#captcha-element',
    button: '#captcha-button',
    captchaVerifyCallback: function (token) {
      finish({ ok: true, securityToken: token });
      return { captchaResult: true, bizResult: true };
    },
    onBizResultCallback: function (passed) { if (passed === false) fail('captcha_biz_failed'); },
    getInstance: function () {
      hasInstance = true;
      var logo = document.getElementById('aliyunCaptcha-checkbox-logo');
      if (logo && logo.tagName === 'IMG') logo.src = config.logoUrl;
      status('captcha-opening');
      requestAnimationFrame(function () {
        openCaptcha();
        setTimeout(function () { status('captcha-visible'); }, 320);
      });
    },
    language: config.language,
    immediate: true,
    slideStyle: { width: 300, height: 44 },
    rem: window.innerWidth <= 375 ? window.innerWidth / 375 : 1,
    onClose: function () { fail('captcha_user_closed'); },
    onError: function () { fail('captcha_sdk_error'); }
  });
}

// Some web views never tell that a script has loaded into a page without an address.
function fetchScript() {
  try {
    var request = new XMLHttpRequest();
    request.open('GET', config.scriptUrl, true);
    request.onreadystatechange = function () {
      if (request.readyState !== 4) return;
      if (request.status !== 200) return fail('captcha_script_xhr_error');
      try {
        var inline = document.createElement('script');
        inline.text = request.responseText;
        document.head.appendChild(inline);
        status('script-loaded-xhr');
        initialise();
      } catch (error) { fail('captcha_script_exec_error'); }
    };
    request.send();
  } catch (error) { fail('captcha_script_xhr_exception'); }
}

function firstTouch() {
  document.removeEventListener('click', firstTouch);
  document.removeEventListener('touchstart', firstTouch);
  openCaptcha();
}
document.addEventListener('click', firstTouch);
document.addEventListener('touchstart', firstTouch, { passive: true });

window.AliyunCaptchaConfig = { region: 'sgp', prefix: config.prefix };
var script = document.createElement('script');
var fallback = setTimeout(function () {
  if (done) return;
  if (vendorReady()) return initialise();
  status('script-tag-timeout-fallback-xhr');
  fetchScript();
}, 6000);
script.async = true;
script.onload = function () { clearTimeout(fallback); status('script-loaded'); initialise(); };
script.onerror = function () { clearTimeout(fallback); fail('captcha_script_error'); };
script.src = config.scriptUrl;
document.head.appendChild(script);
`;

/**
 * The page that shows the captcha of the vendor. It reports by the web view's message channel, with one final result.
 * Empty in a build that lacks a setting for it.
 */
export function createAliyunCaptchaHtml(locale: string): string {
  const language = LANGUAGES[locale] ?? (locale || 'en');
  const config = {
    scriptUrl: ALI_CAPTCHA.script,
    prefix: ALI_CAPTCHA.prefix,
    sceneId: ALI_CAPTCHA_VELTA.scene_id,
    logoUrl: ALI_CAPTCHA_VELTA.logo,
    language,
  };
  if (!config.scriptUrl || !config.prefix || !config.sceneId) return '';
  return `<!doctype html>
<html lang="${attributeValue(language)}">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1, maximum-scale=1, user-scalable=no">
<style>${STYLE}</style>
</head>
<body>
<div id="captcha-element"></div>
<button id="captcha-button" type="button" tabindex="-1" aria-hidden="true">captcha</button>
<script>(function () {
var config = ${scriptValue(config)};
${PAGE_SCRIPT}})();</script>
</body>
</html>`;
}
