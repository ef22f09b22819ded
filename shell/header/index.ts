export {
  buildChatFloatingHeaderOptions,
  buildDrawerScreenHeaderOptions,
  buildHomeFloatingHeaderOptions,
  HomeFloatingHeaderBackground,
} from './headerOptions';
export { SCREEN_HEADER_ICON_CLASS } from './icons';
export { screenHeaderNavContainerStyle } from './layout';
export { ScreenHeaderActions, ScreenHeaderIconButton } from './ScreenHeaderButtons';
export { ChatTabHeaderLeft, ChatTabHeaderRight, HomeTabHeaderLeft, HomeTabHeaderRight } from './TabHeaderButtons';
