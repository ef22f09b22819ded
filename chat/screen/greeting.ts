export type ChatGreetingPeriod = 'morning' | 'afternoon' | 'evening';

export function resolveChatGreetingPeriod(date = new Date()): ChatGreetingPeriod {
  const hour = date.getHours();
  if (hour >= 5 && hour < 12) return 'morning';
  return hour >= 12 && hour < 18 ? 'afternoon' : 'evening';
}
