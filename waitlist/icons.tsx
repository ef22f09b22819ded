import { type IconProps, LineIcon } from '@/shell/ui-kit/icons';

const icon = (d: string, look: Required<IconProps> & { strokeWidth: number }) =>
  function VeltaProIcon({ size = look.size, color = look.color }: IconProps) {
    return <LineIcon d={d} size={size} color={color} strokeWidth={look.strokeWidth} />;
  };

const BENEFIT = { size: 12, color: 'rgba(245,247,250,0.95)', strokeWidth: 2.45 };

export const VeltaProIconBolt = icon('M13.5 2.5L4.5 14h6.5l-.5 7.5 9-11.5H13z', BENEFIT);
export const VeltaProIconShield = icon(
  'M12 2.5l8 3v6c0 5-3.4 8.4-8 10-4.6-1.6-8-5-8-10v-6zM8.6 12l2.4 2.4 4.4-4.6',
  BENEFIT,
);
export const VeltaProIconBook = icon(
  'M6 2.5h14v19H6a2 2 0 0 1-2-2v-15a2 2 0 0 1 2-2zM8.5 7.5h7M8.5 12h5M8.5 16.5h3',
  BENEFIT,
);
export const VeltaProIconPen = icon('M16.5 3.5l4 4L8 20l-5 1 1-5zM14 21h7', BENEFIT);

export const VeltaProIconArrow = icon('M4 12h16M13 5l7 7-7 7', { size: 13, color: '#0b0c10', strokeWidth: 2.5 });
export const VeltaProIconCheck = icon('M4 12.5l5.5 5.5L20 6.5', { size: 13, color: '#ffffff', strokeWidth: 2.5 });
export const VeltaProIconGift = icon(
  'M3 8h18v4H3zM5 12v9h14v-9M12 8v13M12 8c-1-5-6-6-6-2.5C6 8 10 8 12 8c1-5 6-6 6-2.5C18 8 14 8 12 8',
  { size: 13, color: 'rgba(214,219,228,0.68)', strokeWidth: 2 },
);
export const VeltaProIconBack = icon('M15 5l-7 7 7 7', { size: 16, color: 'rgba(245,247,250,0.76)', strokeWidth: 2.4 });

const BENEFIT_ICONS = [VeltaProIconBolt, VeltaProIconShield, VeltaProIconBook, VeltaProIconPen];

/** A benefit's icon goes by its place in the list, not by its key. */
export function BenefitIcon({ position, ...look }: IconProps & { position: number }) {
  const Icon = BENEFIT_ICONS[position] ?? VeltaProIconBolt;
  return <Icon {...look} />;
}
