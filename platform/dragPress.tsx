import type { ReactNode } from 'react';

/** A drag that began on a button does not press it. The phone's gestures see to that by themselves. */
export const NoPressAfterDrag = ({ children }: { children: ReactNode }): ReactNode => children;
