import type { ShowAlert } from './alert';

/** What the app's own texts use in a browser unless they name a face. */
const SYSTEM_FACE = '-apple-system,BlinkMacSystemFont,Segoe UI,Roboto,Helvetica,Arial,sans-serif';
/** Over the whole window, without the browser's own look of a dialog. */
const DIALOG_STYLE =
  'width:100%;height:100%;max-width:none;max-height:none;padding:0;border:0;outline:0;display:flex;align-items:center;justify-content:center;background:rgba(0,0,0,.45)';
const BOX_STYLE = `box-sizing:border-box;width:min(320px,86vw);padding:20px;border-radius:16px;background:#fff;color:#111;font:15px/22px ${SYSTEM_FACE}`;
const BUTTON_STYLE = `border:0;border-radius:10px;padding:10px 14px;background:#f1f1f4;color:#111;font:600 15px ${SYSTEM_FACE};cursor:pointer`;

function element(tag: string, style: string, text = '') {
  const node = document.createElement(tag);
  node.style.cssText = style;
  node.textContent = text;
  return node;
}

/** By then, a hasty finger has pressed for the second time. */
const HASTY_PRESS_MS = 500;

export const showAlert: ShowAlert = (title, message, buttons, onDismiss) => {
  const dialog = document.createElement('dialog');
  dialog.style.cssText = DIALOG_STYLE;
  dialog.setAttribute('role', 'alertdialog');
  dialog.setAttribute('aria-label', title);
  dialog.setAttribute('closedby', 'none');
  const box = element('div', BOX_STYLE);
  const row = element('div', 'display:flex;flex-wrap:wrap;gap:8px;justify-content:flex-end;margin-top:18px');

  const controller = new AbortController();
  const close = (then?: () => void) => {
    controller.abort();
    dialog.close();
    dialog.remove();
    then?.();
  };
  const dismiss = () => {
    if (onDismiss && !controller.signal.aborted) close(onDismiss);
  };

  const listening = { capture: true, signal: controller.signal };
  // Escape would also close what lies below.
  const takeEscape = (event: KeyboardEvent) => {
    if (event.key !== 'Escape') return;
    event.preventDefault();
    event.stopPropagation();
    if (event.type === 'keyup') dismiss();
  };
  window.addEventListener('keydown', takeEscape, listening);
  window.addEventListener('keyup', takeEscape, listening);
  // The side bar takes a step back, too, when it closes. That one keeps the address.
  const { href } = window.location;
  window.addEventListener('popstate', () => href !== window.location.href && dismiss(), listening);
  // Older browsers let a phone's back button close a dialog.
  dialog.onclose = dismiss;
  const shownAt = performance.now();
  dialog.onclick = ({ target, timeStamp }) => {
    if (target === dialog && timeStamp - shownAt > HASTY_PRESS_MS) dismiss();
  };

  for (const { text, onPress, style } of buttons) {
    const button = element('button', BUTTON_STYLE, text);
    if (style === 'destructive') button.style.color = '#c81e1e';
    button.onclick = () => close(onPress);
    row.append(button);
  }
  box.append(element('div', 'font-weight:600;font-size:17px', title));
  box.append(element('div', 'margin-top:8px;white-space:pre-line', message), row);
  dialog.append(box);
  document.body.append(dialog);
  dialog.showModal();
};
