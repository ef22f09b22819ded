import type { ShowAlert } from './alert';

/** What the app's own texts use in a browser unless they name a face. */
const SYSTEM_FACE = '-apple-system,BlinkMacSystemFont,Segoe UI,Roboto,Helvetica,Arial,sans-serif';
const BACKDROP_STYLE =
  'position:fixed;inset:0;z-index:10000;display:flex;align-items:center;justify-content:center;background:rgba(0,0,0,.45)';
const BOX_STYLE = `box-sizing:border-box;width:min(320px,86vw);padding:20px;border-radius:16px;background:#fff;color:#111;font:15px/22px ${SYSTEM_FACE}`;
const BUTTON_STYLE = `border:0;border-radius:10px;padding:10px 14px;background:#f1f1f4;color:#111;font:600 15px ${SYSTEM_FACE};cursor:pointer`;

function element(tag: string, style: string, text = '') {
  const node = document.createElement(tag);
  node.style.cssText = style;
  node.textContent = text;
  return node;
}

export const showAlert: ShowAlert = (title, message, buttons, onDismiss) => {
  const backdrop = element('div', BACKDROP_STYLE);
  const box = element('div', BOX_STYLE);
  box.setAttribute('role', 'alertdialog');
  box.setAttribute('aria-modal', 'true');
  box.setAttribute('aria-label', title);
  const row = element('div', 'display:flex;flex-wrap:wrap;gap:8px;justify-content:flex-end;margin-top:18px');
  const previousFocus = document.activeElement;

  // A sheet below would take the focus back, and close at Escape.
  const controller = new AbortController();
  const guard = (event: Event) => {
    const isInside = event.target instanceof Node && box.contains(event.target);
    if (event instanceof KeyboardEvent ? event.key === 'Escape' : isInside) event.stopPropagation();
  };
  for (const type of ['focus', 'keydown', 'keyup']) {
    window.addEventListener(type, guard, { capture: true, signal: controller.signal });
  }

  const close = (then?: () => void) => {
    controller.abort();
    backdrop.remove();
    if (previousFocus instanceof HTMLElement) previousFocus.focus();
    then?.();
  };
  for (const { text, onPress, style } of buttons) {
    const button = element('button', BUTTON_STYLE, text);
    if (style === 'destructive') button.style.color = '#c81e1e';
    button.onclick = () => close(onPress);
    row.append(button);
  }
  if (onDismiss) {
    backdrop.onclick = (event) => event.target === backdrop && close(onDismiss);
  }
  box.append(element('div', 'font-weight:600;font-size:17px', title));
  box.append(element('div', 'margin-top:8px;white-space:pre-line', message), row);
  backdrop.append(box);
  document.body.append(backdrop);
  row.querySelector('button')?.focus();
};
