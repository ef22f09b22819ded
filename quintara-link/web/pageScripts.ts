// These run inside the brokerage's pages, before their content. Of their markup only the root, "__next", is known.

/**
 * A script that runs once in a document. `body` has these at hand: `post(type)`, `addStyle(id, css)`, which tells
 * whether the style is new, `markSafeArea()`, `onRouteChange(handler)` and `onReady(handler)`.
 */
const pageScript = (marker: string, safeAreaCss: string, body: string) => `(function () {
  if (window.${marker}) return;
  window.${marker} = true;

  function post(type) {
    try {
      if (window.ReactNativeWebView) {
        window.ReactNativeWebView.postMessage(JSON.stringify({ type: type, url: window.location.href }));
      }
    } catch (error) {}
  }

  function addStyle(id, css) {
    if (document.getElementById(id)) return false;
    var style = document.createElement('style');
    style.id = id;
    style.textContent = css;
    (document.head || document.documentElement).appendChild(style);
    return true;
  }

  function markSafeArea() {
    if (!window.ReactNativeWebView) return;
    document.documentElement.setAttribute('data-velta-webview', '1');
    addStyle('velta-webview-safe-area', ${JSON.stringify(safeAreaCss)});
  }

  function onRouteChange(handler) {
    ['pushState', 'replaceState'].forEach(function (name) {
      var original = window.history[name];
      if (original.__veltaPatched) return;
      window.history[name] = function () {
        var result = original.apply(this, arguments);
        handler();
        return result;
      };
      window.history[name].__veltaPatched = true;
    });
    window.addEventListener('popstate', handler);
  }

  function onReady(handler) {
    document.addEventListener('DOMContentLoaded', handler);
    if (document.readyState !== 'loading') setTimeout(handler, 0);
  }
${body}
})();
true;`;

const inset = (side: string) => `--velta-safe-${side}:env(safe-area-inset-${side},0px);`;
/** The browser around the page keeps it clear of the system's bars already. */
const NO_VERTICAL_INSETS = '--velta-safe-top:0px;--velta-safe-bottom:0px;';

const OAUTH_SAFE_AREA =
  `:root{${['top', 'right', 'bottom', 'left'].map(inset).join('')}}` +
  `:root[data-velta-webview="1"]{${NO_VERTICAL_INSETS}}`;

const PAGE_FRAME = 'html,body,#__next';
const PAGE_CONTAINERS = '#__next>div,#__next>main';
const COLUMN = 'display:flex;flex-direction:column;';

const SIGN_IN_LAYOUT =
  `${PAGE_FRAME}{${COLUMN}min-height:100vh!important;min-height:100dvh!important}` +
  `${PAGE_CONTAINERS}{${COLUMN}flex:1 0 auto}`;

const CONSENT_LAYOUT = `${PAGE_FRAME},${PAGE_CONTAINERS}{height:100vh!important;height:100dvh!important;overflow:hidden!important}`;

export const QUINTARA_OAUTH_WEBVIEW_INJECT_BEFORE = pageScript(
  '__veltaOAuthInject',
  OAUTH_SAFE_AREA,
  `
  function fixLayout() {
    var path = window.location.pathname;
    if (path.indexOf('/auth') >= 0) {
      addStyle('velta-auth-webview-layout', ${JSON.stringify(SIGN_IN_LAYOUT)});
      post('velta-webview-layout');
    }
    if (path.indexOf('/oauth') >= 0 && addStyle('velta-oauth-webview-layout', ${JSON.stringify(CONSENT_LAYOUT)})) {
      post('velta-webview-layout');
    }
  }

  onRouteChange(function () {
    post('velta-webview-nav');
    setTimeout(fixLayout, 0);
    setTimeout(fixLayout, 300);
  });
  onReady(function () {
    markSafeArea();
    post('velta-webview-ready');
    fixLayout();
  });`,
);

const FLOW_SAFE_AREA = `:root{${NO_VERTICAL_INSETS}${inset('right')}${inset('left')}}`;

/** Without it Android's web view breaks the pages' chain of flexible heights, and their last buttons are out of sight. */
const FLOW_LAYOUT = `${PAGE_FRAME}{min-height:100dvh!important;min-height:-webkit-fill-available!important}`;

export const buildQuintaraH5Inject = () =>
  pageScript(
    '__veltaQvH5Inject',
    FLOW_SAFE_AREA,
    `
  function fixLayout() {
    addStyle('velta-qv-h5-layout', ${JSON.stringify(FLOW_LAYOUT)});
  }

  onRouteChange(function () {
    post('velta-webview-nav');
    setTimeout(fixLayout, 0);
  });
  onReady(function () {
    markSafeArea();
    fixLayout();
    post('velta-webview-ready');
  });`,
  );
