export { SCREEN_HEADER_ICON_CLASS } from './icons';
export { screenHeaderNavContainerStyle } from './layout';
export { ScreenHeaderActions, ScreenHeaderIconButton } from './ScreenHeaderButtons';
