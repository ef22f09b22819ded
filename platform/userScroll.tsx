import type { ComponentType, Ref } from 'react';
import { ScrollView, type ScrollViewProps } from 'react-native';

/**
 * A scroll view that tells when the person begins and ends to move it, and whose own animated scrolling is over
 * within 200 ms. What moves a list by itself relies on both.
 */
export type UserScrollViewComponent = ComponentType<ScrollViewProps & { ref?: Ref<ScrollView> }>;

export const UserScrollView: UserScrollViewComponent = ScrollView;
