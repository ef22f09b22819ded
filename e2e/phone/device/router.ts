import { readFileSync } from 'node:fs';

import type { Device } from './Device';

/** The module that defines the router ends with its number. */
const ROUTER_MODULE = /exports\.router = \{[^]*?^\},(\d+),\[/m;

/** The router of the running app. */
export function routerOf({ js }: Device, bundle: string): { push: (address: string) => void } {
  const number = ROUTER_MODULE.exec(readFileSync(bundle, 'utf8'))?.[1];
  if (!number) throw new Error(`There is no router in ${bundle}`);
  return js.__r(Number(number)).router;
}
