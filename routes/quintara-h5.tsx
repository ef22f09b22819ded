import { PlainScreen } from '@/shell/ui-kit/PlainScreen';

export default function QuintaraH5() {
  return <PlainScreen title="Quintara" />;
}
