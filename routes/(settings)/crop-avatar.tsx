import { PlainScreen } from '@/shell/ui-kit/PlainScreen';

export default function CropAvatar() {
  return <PlainScreen title="Avatar" />;
}
