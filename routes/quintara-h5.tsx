import { PlainScreen } from '@/shell/PlainScreen';

export default function QuintaraH5() {
  return <PlainScreen title="Quintara" />;
}
