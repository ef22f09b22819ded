import { buildSetting } from '@/service/buildSettings';

// Builds without these addresses name hosts that do not exist.

export const makerPageUrl = (path: string) => (buildSetting('makerWebsiteUrl') || 'https://quintara.invalid') + path;

/** A file of the maker's web pages; `path` begins with its own "/". */
export const ossFullUrl = (path: string) =>
  `${buildSetting('makerCdnUrl') || 'https://cdn.quintara.invalid'}/h5${path}`;
