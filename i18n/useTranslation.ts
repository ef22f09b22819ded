// The hook reads the app's translator, which registers itself when it loads.
import './translator';

export { useTranslation } from 'react-i18next';
