/*
 * Lays the Korean texts over the English resources, so whatever has no translation stays English.
 */
import { en } from './en';
import { chat } from './ko/chat';
import { feed } from './ko/feed';
import { veltaAuth } from './ko/veltaAuth';

/**
 * Each merge goes one level deep: a nested object given in Korean replaces the whole English one.
 */
export const ko = {
  ...en,
  chat: { ...en.chat, ...chat },
  feed: { ...en.feed, ...feed },
  'velta-auth': { ...en['velta-auth'], ...veltaAuth },
};
