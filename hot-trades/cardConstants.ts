/** The titles of the daily cards keep to it too. */
export const HOT_CARD_TITLE_MAX_LINES = 5;

export const favoritesPageBackground = () => '#F3F4F9';
