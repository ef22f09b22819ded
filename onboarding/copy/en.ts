import type { QuestionnaireCopy } from './types';

export const en: QuestionnaireCopy = {
  titles: [
    'How much experience do you have in trading?',
    'What markets are you focusing on?',
    'What is your primary goal right now?',
    'How did you find us?',
  ],
  intros: [
    "Let's get to know you and your investing rhythm.",
    'Your markets. Your perspective.',
    'Find the rhythm that works for you.',
    'Glad we crossed paths here.',
  ],
  experience: [
    {
      title: 'Beginner',
      description: 'Just starting out. I need some guidance.',
      feedback: "Got it. I'll guide you step-by-step.",
    },
    {
      title: 'Intermediate',
      description: 'I know the basics and have traded before.',
      feedback: "Great. Let's focus on what matters.",
    },
    {
      title: 'Pro',
      description: 'I want data, strategies, and efficiency.',
      feedback: 'Got it. Focus on data and strategies, no fluff.',
    },
  ],
  asset_focus: [
    {
      title: 'US Stocks',
      description: 'Tesla, NVIDIA, Apple, etc.',
      feedback: 'The land of opportunity. NASDAQ feed connected.',
    },
    {
      title: 'HK Stocks',
      description: 'Tencent, Alibaba, HSBC, etc.',
      feedback: 'Value territory. HKEX real-time data connected.',
    },
    { title: 'Options', description: 'Call / Put / Spreads', feedback: 'Advanced player. Greeks engine loaded.' },
    {
      title: 'ETF & Macro',
      description: 'Indices, Gold, Bonds',
      feedback: 'Macro drives everything. Global indices locked.',
    },
    {
      title: 'Other',
      description: 'Other markets you follow',
      feedback: "Got it. I'll keep an eye on those markets too.",
    },
  ],
  style_goal: [
    {
      title: 'Long-term',
      description: 'Building wealth with quality assets.',
      feedback: 'Time is your friend. Screening for moats...',
    },
    {
      title: 'Swing Trading',
      description: 'Catching trends and earnings moves.',
      feedback: 'Trend is king. Scanning technical patterns...',
    },
    {
      title: 'Day Trading / Scalping',
      description: 'Quick profits from volatility and news.',
      feedback: 'Speed is key. Capturing order flow...',
    },
  ],
  acquisition_channel: ['Xiaohongshu', 'Referral', 'Reddit', 'X', 'YouTube', 'TikTok', 'Google', 'Others'].map(
    (title) => ({ title, description: '', feedback: 'Thanks for sharing. Glad we met.' }),
  ),
  continue: 'Continue',
  error: "Couldn't save your progress. Please try again.",
  back: 'Back',
  multi: 'Multi-select',
  other: 'Other markets you follow',
  otherPlaceholder: 'e.g. A-shares, FX, crypto',
  multiFeedback: 'Global view. Integrating multi-market data...',
  notificationPreview: 'Preview',
  taskComplete: 'Task complete',
  marketBrief: 'Your market briefing is ready',
  notifyTitle: 'Let Velta notify you when a task is done',
  notifySubtitle: 'Never miss a trading opportunity!',
  notifyDescription: 'Get notified the moment Velta finishes a task, or spots a change in a signal you are watching.',
  nicknameTitle: 'How should I address you?',
  nicknameLabel: 'Enter your nickname',
  nicknameHint: 'Unlock your personalized AI strategy',
  nicknamePlaceholder: 'e.g. Maverick',
  nicknameButton: 'This one.',
  skipNickname: 'Skip',
  glad: 'Glad to meet you',
  welcome: 'Your Velta is ready.',
  complete: "I've learned your investing preferences.\nLet's start from your own starting point.",
};
