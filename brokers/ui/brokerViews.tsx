import * as views from './views';

export type BrokerViews = typeof views;

/** The phone carries all code and evaluates a view when it is first drawn; the browser's twin has to fetch it. */
export const brokerViews: BrokerViews = views;
