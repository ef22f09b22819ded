import { expect } from './fixtures';
import type { Name, Phone } from './Phone';

/** The name of a control to press, or another way in. */
type Door = Name | (() => unknown);

export const timesLeftApp = (phone: Phone) => phone.calls('DeviceEventManager.invokeDefaultBackPressHandler').length;

/** Presses back, and sees that one thing has gone and what lay beneath it is there. */
export async function backTo(phone: Phone, beneath: Name, from: Name) {
  await phone.back();
  expect(timesLeftApp(phone), `back on "${from}" has left the app`).toBe(0);
  await phone.seeNo(from);
  await phone.see(beneath);
}

/** Opens something, does what is to be done inside, and sees that back closes it and leaves what opened it. */
export async function visit(phone: Phone, control: Name, sign: Name, inside?: () => Promise<unknown>) {
  await phone.press(control);
  await phone.see(sign);
  await inside?.();
  await backTo(phone, control, sign);
}

const topPage = (phone: Phone) => phone.shown('RNCWebView').findLast(({ props }) => props.newSource?.uri);

/** A web page has no text on the played phone: it is told by its address. */
export async function visitWebPage(phone: Phone, door: Door, address: RegExp, inside?: () => Promise<unknown>) {
  const isOpen = () => address.test(topPage(phone)?.props.newSource.uri ?? '');
  await (typeof door === 'function' ? door() : phone.press(door));
  await phone.until(`the page ${address}`, isOpen);
  await inside?.();
  await phone.back();
  await phone.until(`the page ${address} to go`, () => !isOpen());
  if (typeof door !== 'function') await phone.see(door);
  expect(timesLeftApp(phone)).toBe(0);
}

/** What the scripts of the page in front would send. */
export async function postFromPage(phone: Phone, message: object) {
  const page = await phone.until('a web page', () => topPage(phone));
  phone.device.views.emit(page, 'Message', { data: JSON.stringify(message) });
}
