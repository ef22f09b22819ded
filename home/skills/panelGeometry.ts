import { clamp } from '@/service/utils/clamp';

import type { QuickActionSourceLayout } from './marqueeLayout';

export type PanelPlacement = 'down' | 'up';

export const PANEL_START_SCALE = 0.14;

const MARGIN = 16;
const GAP_TO_CARD = 10;
const HEADER_HEIGHT = 66;
const LIST_PADDING = 10;
const ORIGIN_INSET = 24;
const START_LIFT = 4;

interface PanelSituation {
  window: { width: number; height: number };
  source?: Partial<QuickActionSourceLayout> | null;
  placement: PanelPlacement;
  optionTitles: readonly string[];
}

function estimateRowHeight(title: string, panelWidth: number): number {
  const perLine = Math.max(12, Math.floor(Math.max(120, panelWidth - 98) / 7));
  return Math.max(44, 22 + 17 * clamp(Math.ceil(title.length / perLine), 1, 3));
}

/** Where the option panel stands and from where it grows. Nothing is measured, so its first frame is right. */
export function panelGeometry({ window, source, placement, optionTitles }: PanelSituation) {
  const { x = window.width / 2, y = 120, width: cardWidth = 0, height: cardHeight = 52 } = source ?? {};
  const up = placement === 'up';
  const width = Math.max(1, window.width - 2 * MARGIN);
  const cardEdge = up ? window.height - (source?.anchorTopY ?? y) : (source?.anchorBottomY ?? y + cardHeight);
  const distance = Math.max(MARGIN, cardEdge + GAP_TO_CARD);
  const maxHeight = Math.max(HEADER_HEIGHT, window.height - distance - MARGIN);

  const rows = optionTitles.reduce((sum, title) => sum + estimateRowHeight(title, width), 0);
  const estimatedHeight = Math.min(maxHeight, HEADER_HEIGHT + LIST_PADDING + rows);
  const originX = clamp(x + cardWidth / 2 - MARGIN, ORIGIN_INSET, width - ORIGIN_INSET);
  const originY = up ? estimatedHeight : 0;

  return {
    frame: { left: MARGIN, width, maxHeight, ...(up ? { bottom: distance } : { top: distance }) },
    startX: (1 - PANEL_START_SCALE) * (originX - width / 2),
    startY: (1 - PANEL_START_SCALE) * (originY - estimatedHeight / 2) + (up ? START_LIFT : -START_LIFT),
  };
}
