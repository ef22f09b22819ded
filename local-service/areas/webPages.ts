/*
 * Registers the unsigned web routes of the service: policy pages in three languages, pages for
 * news sources, the sign-in and close pages, a captcha script and a few fixed answers. The policy
 * tables and SOURCES become routes when the parts are set up, while the replies are built per
 * call. HTML goes through `htmlPage`, which wraps a title and a fragment in the same shell; the
 * script and the plain texts bypass it. Nothing here keeps state between calls.
 */
import { page, type Reply } from '../replies';
import type { ServiceParts } from '../serviceParts';
import { SOURCES } from './chat/sourcePages';

/**
 * Title and content go in as they are, the title twice. Callers therefore pass finished HTML, and
 * the pages below rely on this to bring their own script elements along.
 */
export const htmlPage = (title: string, content: string) =>
  page(`<!doctype html>
<html lang="en">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${title}</title>
<style>
body { margin: 0 auto; max-width: 40rem; padding: 1.5rem; font: 16px/1.6 system-ui, sans-serif; color: #1d1d1f }
h1 { font-size: 1.5rem }
</style>
</head>
<body>
<h1>${title}</h1>
${content}
</body>
</html>`);

interface Policy {
  title: string;
  paragraphs: string[];
}

/**
 * The keys are the last part of the address, so `terms` here answers under `/policy/terms`. A key
 * added to one table is served in that language only.
 */
const ENGLISH: Record<string, Policy> = {
  privacy: {
    title: 'User Privacy Policy',
    paragraphs: [
      'This page stands in for the privacy policy of the product website.',
      'Velta stores your questions and the answers so that you can read them again on all your devices.',
      'You can delete each chat, and your whole account, at any time.',
    ],
  },
  terms: {
    title: 'Terms of Service',
    paragraphs: [
      'This page stands in for the terms of the product website.',
      'Answers are information, not investment advice. You alone decide what you buy and sell.',
    ],
  },
};

const SIMPLIFIED: Record<string, Policy> = {
  privacy: {
    title: '用户隐私政策',
    paragraphs: ['本页代替产品网站的隐私政策。', '您可以随时删除任何对话以及整个账户。'],
  },
  terms: { title: '服务条款', paragraphs: ['本页代替产品网站的服务条款。', '回答仅供参考，不构成投资建议。'] },
};

const TRADITIONAL: Record<string, Policy> = {
  privacy: {
    title: '用戶隱私政策',
    paragraphs: ['本頁代替產品網站的隱私政策。', '您可以隨時刪除任何對話以及整個帳戶。'],
  },
  terms: { title: '服務條款', paragraphs: ['本頁代替產品網站的服務條款。', '回答僅供參考，不構成投資建議。'] },
};

/**
 * The paragraphs are HTML already, so a `<` or `&` meant as text has to be written as an entity in
 * the tables.
 */
const policyPage = ({ title, paragraphs }: Policy) =>
  htmlPage(title, paragraphs.map((text) => `<p>${text}</p>`).join('\n'));

/** Hands Google's answer on to the page of the app that opened this window. */
const GOOGLE_RETURN = `<p>You can close this window.</p>
<script>
const given = new URLSearchParams(location.search + '&' + location.hash.slice(1));
const answer = new URLSearchParams();
for (const name of ['id_token', 'state', 'error']) if (given.has(name)) answer.set(name, given.get(name));
const message = { type: 'velta-browser-return', url: 'velta://oauth/google/callback?' + answer };
window.opener?.postMessage(message, location.origin.replace('//site.', '//'));
</script>`;

/** The web view's message channel, which a browser does not have. */
export const MESSAGES = `<script>
window.ReactNativeWebView ??= { postMessage: (text) => parent.postMessage(text, '*') };
</script>`;

/**
 * MESSAGES has to come first, because scripts run in page order: in a browser it supplies the
 * channel that the second script calls at once. In a web view `??=` leaves the existing channel in
 * place.
 */
const CLOSE = `${MESSAGES}<p>You can close this page.</p>
<script>window.ReactNativeWebView.postMessage(JSON.stringify({ type: 'velta-quintara-close-screen' }));</script>`;

/** The captcha vendor's script as far as the app relies on it: a click on the trigger shows what one can choose. */
const CAPTCHA = `window.initAliyunCaptcha = (options) => {
  const choices = {
    Pass: () => options.captchaVerifyCallback('captcha-token'),
    Close: () => options.onClose?.(),
    Error: () => options.onError?.(),
  };
  document.querySelector(options.button).addEventListener('click', () => {
    const box = document.createElement('div');
    box.style.cssText =
      'position:fixed;inset:0;margin:auto;width:260px;height:64px;display:flex;gap:12px;align-items:center;' +
      'justify-content:center;background:#fff;border-radius:12px;box-shadow:0 4px 24px #0003';
    for (const [name, choose] of Object.entries(choices)) {
      const button = document.createElement('button');
      button.textContent = name;
      button.style.cssText = 'padding:8px 14px;font:15px system-ui';
      button.addEventListener('click', () => {
        box.remove();
        choose();
      });
      box.append(button);
    }
    document.body.append(box);
  });
  options.getInstance?.({});
};
`;

/**
 * Without status or headers of its own; a string body goes out unchanged, not as JSON.
 */
const text = (body: string): Reply => ({ body });

/** The outside pages that the app opens. */
export function webPages({ routes }: ServiceParts) {
  // The prefix carries its own leading slash, since it is put directly before `/policy/`:
  // '/zh-Hant' and `terms` give `GET /zh-Hant/policy/terms`.
  for (const [prefix, policies] of Object.entries({ '': ENGLISH, '/zh-Hans': SIMPLIFIED, '/zh-Hant': TRADITIONAL })) {
    for (const [name, policy] of Object.entries(policies)) {
      routes.open(`GET ${prefix}/policy/${name}`, () => policyPage(policy));
    }
  }
  for (const [name, { title, summary }] of Object.entries(SOURCES)) {
    routes.open(`GET /news/${name}`, () =>
      htmlPage(title, `<p>${summary}</p><p>This page stands in for a source on the web.</p>`),
    );
  }
  routes.open('GET /oauth/google', () => htmlPage('Signed in with Google', GOOGLE_RETURN));
  routes.open('GET /close', () => htmlPage('Done', CLOSE));
  // Built by hand because `page` would label it as HTML. The script looks up `options.button` as
  // soon as it is initialised, so the trigger must be in the document by then.
  routes.open('GET /captcha.js', () => ({ headers: { 'content-type': 'text/javascript' }, body: CAPTCHA }));
  routes.open('GET /download', () => htmlPage('Get Velta', '<p>This page stands in for the download of the app.</p>'));
  routes.open('GET /ai-portfolio', () => htmlPage('AI portfolios', '<p>This page stands in for the portfolios.</p>'));
  routes.open('GET /ota/hc', () => text('ok'));
  routes.open('GET /ota/manifest', () => text('ok'));
}
