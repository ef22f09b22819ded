export const loadFormScreens = () => import('./formScreens');
