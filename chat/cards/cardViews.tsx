import * as views from './views';

export type CardViews = typeof views;

/** The phone carries all code and evaluates a card when it is first drawn; the browser's twin has to fetch it. */
export const cardViews: CardViews = views;
