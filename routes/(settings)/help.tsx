import { PlainScreen } from '@/shell/ui-kit/PlainScreen';

export default function Help() {
  return <PlainScreen title="Help" />;
}
