export { TabsDrawerLayout as default } from '@/history/TabsDrawerLayout';
