import { PlainScreen } from '@/shell/ui-kit/PlainScreen';

export default function Ota() {
  return <PlainScreen title="Updates" />;
}
