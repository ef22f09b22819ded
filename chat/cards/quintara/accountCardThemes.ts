/** The colours tell an account with real money from a paper one. */
export interface AccountCardTheme {
  accent: string;
  heading: string;
  muted: string;
  divider: string;
  button: string;
  buttonInk: string;
  buttonBorder: string;
  buttonPressed: string;
  buttonPressedBorder: string;
  cardBg: string;
  cardBorder: string;
  radius: number;
  avatarBorder: string;
  avatarBg: string;
  /**
   * True only for the paper theme, which marks it off by line style as well as by colour.
   */
  dividerDashed: boolean;
}

/**
 * The button border has the same colour as the button, at rest and pressed, so no outline shows.
 * Each pair must be changed together.
 */
export const LIVE_THEME: AccountCardTheme = {
  accent: '#8246E9',
  heading: '#292333',
  muted: '#786E87',
  divider: 'rgba(130,70,233,0.12)',
  button: '#8246E9',
  buttonInk: '#FFFFFF',
  buttonBorder: '#8246E9',
  buttonPressed: '#652CC2',
  buttonPressedBorder: '#652CC2',
  cardBg: '#F9F5FF',
  cardBorder: 'rgba(130,70,233,0.16)',
  radius: 20,
  avatarBorder: '#FFFFFF',
  avatarBg: '#FFFFFF',
  dividerDashed: false,
};

/**
 * Light ink on dark blue with tighter corners, the reverse of the live theme. The border stays the
 * same when pressed; only the fill brightens. No field of the type is optional, so a new one must
 * be set in both themes.
 */
export const PAPER_THEME: AccountCardTheme = {
  accent: '#B4DCFF',
  heading: '#F2F8FF',
  muted: '#AFC9E5',
  divider: 'rgba(159,203,246,0.18)',
  button: '#2C507A',
  buttonInk: '#E4F3FF',
  buttonBorder: 'rgba(149,200,248,0.35)',
  buttonPressed: '#345F8D',
  buttonPressedBorder: 'rgba(149,200,248,0.35)',
  cardBg: '#233E61',
  cardBorder: '#54799D',
  radius: 12,
  avatarBorder: '#8CB0D2',
  avatarBg: 'rgba(141,189,232,0.1)',
  dividerDashed: true,
};
