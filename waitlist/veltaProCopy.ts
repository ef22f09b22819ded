export interface VeltaProCopy {
  backLabel: string;
}

const ENGLISH: VeltaProCopy = { backLabel: 'Back to Velta Pro card' };
const CHINESE: VeltaProCopy = { backLabel: '返回 Velta Pro 卡片' };

export const getVeltaProCopy = (locale?: string | null): VeltaProCopy =>
  locale?.trim().toLowerCase().startsWith('zh') ? CHINESE : ENGLISH;
