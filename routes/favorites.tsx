import { PlainScreen } from '@/shell/PlainScreen';

export default function Favorites() {
  return <PlainScreen title="Favorites" />;
}
