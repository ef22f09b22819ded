import { PlainScreen } from '@/shell/PlainScreen';

export default function CropAvatar() {
  return <PlainScreen title="Avatar" />;
}
