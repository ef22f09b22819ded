import { PlainScreen } from '@/shell/PlainScreen';

export default function About() {
  return <PlainScreen title="About" />;
}
