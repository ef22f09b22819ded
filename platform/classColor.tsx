import type { ComponentType } from 'react';
import { withUniwind } from 'uniwind';

/** Lets an icon take its `color` from a text class. */
export const withClassColor = <Props extends { color?: string }>(Icon: ComponentType<Props>) =>
  withUniwind(Icon as ComponentType<{ color?: string }>, {
    color: { fromClassName: 'className', styleProperty: 'color' },
  }) as ComponentType<Omit<Props, 'color'> & { className: string }>;
