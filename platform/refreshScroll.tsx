import type { ComponentType } from 'react';
import { RefreshControl as SystemRefreshControl, type RefreshControlProps } from 'react-native';

/** A scrolling view takes it as its `refreshControl`: pulled down past its top, the view asks for news. */
export type RefreshControlView = ComponentType<RefreshControlProps>;

export const RefreshControl: RefreshControlView = SystemRefreshControl;
