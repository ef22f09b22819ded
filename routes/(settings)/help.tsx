import { PlainScreen } from '@/shell/PlainScreen';

export default function Help() {
  return <PlainScreen title="Help" />;
}
