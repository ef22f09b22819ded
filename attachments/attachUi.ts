export interface AttachUiLabels {
  camera: string;
  album: string;
  image: string;
  file: string;
  uploadFailed: string;
  pickImageHint: string;
  pickFileHint: string;
  unsupportedDropHint: string;
  pageDropHint: string;
}

const DEFAULT_LABELS: AttachUiLabels = {
  camera: '相机',
  album: '相册',
  image: '图片',
  file: '文件',
  uploadFailed: '上传失败',
  pickImageHint: '请选择图片文件',
  pickFileHint: '请选择 PDF / TXT / MD 文件',
  unsupportedDropHint: '仅支持图片或 PDF / TXT / MD 文件',
  pageDropHint: '拖放到此处添加附件',
};

/** Sizes in points, and colours, of everything that shows attachments. */
export const ATTACH_UI = {
  thumbSize: 68,
  fileCardWidth: 210,
  removeBtnSize: 22,
  bubbleMaxWidth: 248,
  attachBtnSize: 38,
  panel: {
    optionMinHeight: 64,
    gap: 8,
    paddingY: 10,
    paddingX: 8,
    marginTop: 8,
    radius: 18,
    iconSize: 31,
    iconRadius: 11,
    iconGlyph: 17,
  },
  failRed: 'rgba(207,52,52,0.78)',
  progressBlue: 'rgba(58,94,208,0.96)',
  labels: DEFAULT_LABELS,
} as const;

/** The labels in the app's language, by the translate function of the namespace `chat`. */
export function attachUiLabelsFromChatT(translate: (key: string) => unknown): AttachUiLabels {
  const labelOf = (name: string, fallback: string) => {
    const key = `attach.${name}`;
    try {
      const text = translate(key);
      // A missing text comes back as its key, with or without the namespace.
      const isMissing = typeof text !== 'string' || !text.trim() || text === key || text.endsWith(`.${key}`);
      return isMissing ? fallback : text;
    } catch {
      return fallback;
    }
  };
  return Object.fromEntries(
    Object.entries(DEFAULT_LABELS).map(([name, fallback]) => [name, labelOf(name, fallback)]),
  ) as unknown as AttachUiLabels;
}
