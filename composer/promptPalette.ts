interface PromptPalette {
  ink: string;
  placeholder: string;
  icon: string;
  /** Of the pale round buttons. */
  button: string;
  buttonLine: string;
}

const LIGHT: PromptPalette = {
  ink: '#000000',
  placeholder: '#999999',
  icon: '#666666',
  button: '#F1F1F3',
  buttonLine: 'rgba(16,18,24,0.05)',
};
const DARK: PromptPalette = {
  ink: '#fafafa',
  placeholder: '#737373',
  icon: '#737373',
  button: '#2C2C2E',
  buttonLine: 'rgba(255,255,255,0.08)',
};

export const promptPalette = (isDark: boolean) => (isDark ? DARK : LIGHT);
