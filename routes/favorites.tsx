import { PlainScreen } from '@/shell/ui-kit/PlainScreen';

export default function Favorites() {
  return <PlainScreen title="Favorites" />;
}
