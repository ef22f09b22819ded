import { ToneText } from './ToneText';

export const SectionLabel = ({ children }: { children: string }) => (
  <ToneText tone="mute" className="py-2.5 font-geist-semibold text-[12.5px]">
    {children}
  </ToneText>
);
