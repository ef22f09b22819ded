import { PlainScreen } from '@/shell/PlainScreen';

export default function QuintaraOauth() {
  return <PlainScreen title="Link your account" />;
}
