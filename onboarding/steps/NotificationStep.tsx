import { Text, View } from 'react-native';

import { DesignIcon } from '../art/DesignIcon';
import { Mascot } from '../art/Mascot';
import type { OnboardingCopy } from '../onboardingCopy';
import { onboardingStyles as styles } from '../onboardingStyles';

/** Shows what a notification looks like; the system's dialog opens over it by itself. */
export function NotificationStep({ copy }: { copy: OnboardingCopy }) {
  return (
    <View style={styles.centredStep}>
      <View style={styles.preview}>
        <Mascot size={88} />
        <View style={styles.notice}>
          <View style={styles.noticeIcon}>
            <DesignIcon name="bell" color="#AC8751" size={21} />
          </View>
          <View style={styles.fill}>
            <View style={styles.noticeHead}>
              <Text style={styles.noticeApp}>Velta</Text>
              <Text style={styles.noticeCaption}>{copy.notificationPreview}</Text>
            </View>
            <Text style={styles.optionTitle}>{copy.taskComplete}</Text>
            <Text style={styles.optionDescription}>{copy.marketBrief}</Text>
          </View>
        </View>
      </View>
      <Text role="heading" style={styles.subheading}>
        {copy.notifyTitle}
      </Text>
      <Text style={styles.subheading}>{copy.notifySubtitle}</Text>
      <Text style={styles.paragraph}>{copy.notifyDescription}</Text>
    </View>
  );
}
