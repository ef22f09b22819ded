import { PlainScreen } from '@/shell/ui-kit/PlainScreen';

export default function QuintaraOauth() {
  return <PlainScreen title="Link your account" />;
}
