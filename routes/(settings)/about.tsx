import { PlainScreen } from '@/shell/ui-kit/PlainScreen';

export default function About() {
  return <PlainScreen title="About" />;
}
