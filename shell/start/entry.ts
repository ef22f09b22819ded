import { runStartSteps } from '@/platform/startSteps';

runStartSteps(
  () => require('./startFonts'),
  () => require('expo-router/entry'),
);
