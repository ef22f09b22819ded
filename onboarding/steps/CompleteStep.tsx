import { Text, View } from 'react-native';

import type { AppLocale } from '@/i18n/appLocale';

import { CompletionArt } from '../art/CompletionArt';
import type { OnboardingCopy } from '../onboardingCopy';
import { onboardingStyles as styles } from '../onboardingStyles';

interface CompleteStepProps {
  locale: AppLocale;
  copy: OnboardingCopy;
  nickname: string;
  reducedMotion: boolean;
}

export function CompleteStep({ locale, copy, nickname, reducedMotion }: CompleteStepProps) {
  const greeting = [nickname.trim(), copy.glad].filter(Boolean).join(locale.startsWith('zh') ? '，' : ', ');
  return (
    <View style={styles.centredStep}>
      <CompletionArt reducedMotion={reducedMotion} />
      <Text style={styles.paragraph}>{greeting}</Text>
      <Text role="heading" style={styles.title}>
        {copy.welcome}
      </Text>
      <Text style={styles.paragraph}>{copy.complete}</Text>
    </View>
  );
}
