import { endOldAppFirst } from '@/platform/appStarts';
import { runStartSteps } from '@/platform/startSteps';

runStartSteps(
  () => require('./startFonts'),
  () => require('./backgroundTasks'),
  () => require('expo-router/entry'),
  endOldAppFirst,
);
