// For a push, Android starts the closed app without a screen. It evaluates the bundle, hands the push to its task, and
// strikes a task that is not defined by then off its list.
import '@/session/backgroundTask';
import '@/notifications/push';
