import type { ReactNode } from 'react';

import { discoveryFromMessage, type HoldingsRead } from '@/brokers/core/discoveryCards';

type DiscoveryCardRenderer = (read: HoldingsRead) => ReactNode;

let renderDiscovery: DiscoveryCardRenderer | undefined;

/** The broker screens draw what a reading of the person's holdings has found. */
export function registerDiscoveryCardRenderer(renderer: DiscoveryCardRenderer) {
  renderDiscovery = renderer;
}

export const hasDiscoveryCardRenderer = () => renderDiscovery !== undefined;

export function DiscoveryCardSlot({ params }: { params: string }): ReactNode {
  const read = discoveryFromMessage(params);
  return (read && renderDiscovery?.(read)) ?? null;
}
