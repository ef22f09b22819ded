import type { ServiceParts } from '../../serviceParts';
import { htmlPage, MESSAGES } from '../webPages';

const BUTTONS = `<style>
button { display: block; width: 100%; margin-top: .75rem; padding: .8rem; border: 1px solid #d8d8dc; border-radius: 12px;
  background: #fff; font: inherit; cursor: pointer }
button:first-of-type { border-color: #111; background: #111; color: #fff }
</style>`;

/** A page with a button for each choice. The choices are script, with `query` and `post(type, url)` at hand. */
const choicePage = (title: string, text: string, choices: Record<string, string>) =>
  htmlPage(
    title,
    `${MESSAGES}${BUTTONS}<p>${text}</p>
<script>
const query = new URLSearchParams(location.search);
const post = (type, url) => window.ReactNativeWebView.postMessage(JSON.stringify({ type, url }));
</script>
${Object.entries(choices)
  .map(([name, script]) => `<button onclick="${script.replaceAll('&', '&amp;')}">${name}</button>`)
  .join('\n')}`,
  );

const endLink = (outcome: string) => `post('velta-oauth-callback', 'velta://oauth/quintara/callback?${outcome}')`;
const endFlow = (outcome: string) =>
  `post('velta-quintara-flow-callback', 'velta://quintara/flow/callback?${outcome}&target=' + query.get('target'))`;

const linkPage = () =>
  choicePage('Link Velta to Quintara', 'Velta asks to see your holdings and to place orders for you.', {
    Allow: `fetch('/_local/quintara-allow' + location.search, { method: 'POST' }).then(({ ok }) =>
      ok ? ${endLink('status=success&code=c1')} : ${endLink('status=error&message=token+expired')})`,
    Decline: endLink('status=cancelled'),
    Fail: endLink('status=error&message=The+link+failed'),
  });

const flowPage = (target: string | null) =>
  choicePage(target === 'deposit' ? 'Deposit money' : 'Open an account', 'This page stands in for that of Quintara.', {
    Done: endFlow('status=success'),
    Cancel: endFlow('status=cancelled'),
    Fail: endFlow('status=error'),
    'Open page': `post('velta-quintara-open-url', 'https://site.localhost:' + location.port + '/policy/terms')`,
    // The local service speaks plain http. Where names below "localhost" are unknown, one host has all pages.
    Return: `location.href = query.get('redirectUrl').replace(/^https?:.+?localhost/,
      'http://' + location.hostname.replace('broker.', 'site.'))`,
  });

/** The pages of the brokerage, and the one of the product's website to which they return. */
export function quintaraPages({ routes }: ServiceParts) {
  for (const folder of ['', '/zh-Hans', '/zh-Hant']) {
    routes.open(`GET ${folder}/oauth/velta`, linkPage);
    routes.open(`GET ${folder}/sso/handoff`, ({ query }) => flowPage(query.get('target')));
    routes.open(`GET ${folder}/quintara/return`, () => htmlPage('Done', '<p>You can go back to Velta.</p>'));
  }
}
