import { router, useIsFocused } from 'expo-router';
import { type ReactNode, useEffect, useState } from 'react';
import { ActivityIndicator, View } from 'react-native';

import { useAuthStore } from '@/session/authStore';

import { usePrivacyPolicyConsentStore } from './consentStore';
import { PrivacyPolicyConsentModal } from './PrivacyPolicyConsentModal';

/** Keeps the chat screens closed until the person has agreed to the privacy policy. */
export function PrivacyPolicyChatGuard({ children }: { children: ReactNode }) {
  const userId = useAuthStore((state) => state.userId);
  if (!userId) return children;
  return (
    <ConsentGate key={userId} userId={userId}>
      {children}
    </ConsentGate>
  );
}

function ConsentGate({ userId, children }: { userId: string; children: ReactNode }) {
  // Right after a change of user the store still holds the last one's answer.
  const status = usePrivacyPolicyConsentStore((state) => (state.userId === userId ? state.status : 'idle'));
  const hydrate = usePrivacyPolicyConsentStore((state) => state.hydrate);
  const [dismissed, setDismissed] = useState(false);
  // The chats stay mounted beside home: no sheet may cover that, and each visit asks anew.
  const focused = useIsFocused();
  if (!focused && dismissed) setDismissed(false);
  useEffect(() => {
    void hydrate(userId);
  }, [userId, hydrate]);

  if (status === 'agreed') return children;
  return (
    <View className="flex-1 items-center justify-center bg-page">
      {status === 'not_agreed' ? (
        <PrivacyPolicyConsentModal
          visible={focused && !dismissed}
          onClose={() => {
            setDismissed(true);
            router.replace('/(tabs)/home');
          }}
          onAgreed={() => setDismissed(false)}
        />
      ) : (
        <ActivityIndicator colorClassName="accent-brand" />
      )}
    </View>
  );
}
