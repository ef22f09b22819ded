import { PlainScreen } from '@/shell/PlainScreen';

export default function Ota() {
  return <PlainScreen title="Updates" />;
}
