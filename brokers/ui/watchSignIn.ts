import { useAuthStore } from '@/session/authStore';

/** Called before a wait; afterwards the result is false when the person has signed out, or somebody else in. */
export function watchSignIn() {
  const { userId } = useAuthStore.getState();
  return () => useAuthStore.getState().userId === userId;
}
