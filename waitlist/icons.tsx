import { lineIcon } from '@/shell/ui-kit/icons';

export const VeltaProIconBack = lineIcon('M15 5l-7 7 7 7', {
  size: 16,
  color: 'rgba(245,247,250,0.76)',
  strokeWidth: 2.4,
});
