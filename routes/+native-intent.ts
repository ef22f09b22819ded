export { redirectSystemPath } from '@/shell/start/links/systemPath';
