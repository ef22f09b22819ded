import { trackPageView } from '@/analytics/trackers';

export {
  trackOnboardingComplete as trackOnboardingDone,
  trackNotificationPromptView as trackOnboardingNotificationPrompt,
  trackNotificationPermissionResult as trackOnboardingNotificationResult,
  trackOnboardingStepView as trackOnboardingStep,
  trackOnboardingStepSubmit as trackOnboardingSubmit,
} from '@/analytics/trackers';

export const trackOnboardingPage = () =>
  trackPageView({
    page_id: 'app_onboarding',
    page_type: 'onboarding',
    page_path: '/onboarding',
    entry_point: 'app_first_open',
  });
