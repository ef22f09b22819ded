export * from './cardTrackers';
export * from './currentPage';
export * from './funnelContext';
export * from './trackers';
export * from './valueMappers';
