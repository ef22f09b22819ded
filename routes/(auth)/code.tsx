export { CodeScreen as default } from '@/signin/code/CodeScreen';
