import { lineIcon } from '@/shell/ui-kit/icons';

const SMALL = { size: 12, strokeWidth: 2.4 };

export const CheckIcon = lineIcon('M5 12.5l4.5 4.5L19 7.5', { ...SMALL, size: 16 });
export const ChevronRight = lineIcon('M9 5l7 7-7 7', SMALL);
export const ChevronDown = lineIcon('M5 9l7 7 7-7', SMALL);
export const ChevronUp = lineIcon('M5 15l7-7 7 7', SMALL);
export const PlusIcon = lineIcon('M12 5v14M5 12h14', SMALL);
