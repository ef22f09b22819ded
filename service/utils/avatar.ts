const PALETTE = ['#9bc5ff', '#b59bff', '#ffdb9b', '#ff9b9b'] as const;

interface GeneratedAvatar {
  avatarColor: string;
  avatarStr: string;
}

export const isDefaultAvatar = (address?: string | null) =>
  !address?.trim() || address.includes('avatar-default/avatar-default.png');

/** Colour and letter for people without a picture. The same id always gets the same colour. */
export function generateAvatar(name: string | null | undefined, id: number | string): GeneratedAvatar {
  // The remainder by four hangs on the last two digits alone; long ids are too big for a number.
  const digits = /^\s*[+-]?(\d+)/.exec(String(id))?.[1] ?? '0';
  return {
    avatarColor: PALETTE[Number(digits.slice(-2)) % PALETTE.length]!,
    avatarStr: [...(name || 'Razeda').trim().toUpperCase()][0] ?? 'V',
  };
}
