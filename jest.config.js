// Packages that ship ES modules only, or untranspiled code: Jest transforms these too.
const modulePackages = [
  '(jest-)?react-native',
  '@react-native(-community)?',
  'expo(nent)?',
  '@expo(nent)?/.*',
  '@expo-google-fonts/.*',
  'standard-navigation',
  'uniwind',
  '@gorhom',
  '@sentry/react-native',
  '@noble',
  '@wuba',
  'echarts',
  'zrender',
  'tslib',
  'markdown-it-cjk-friendly',
  'get-east-asian-width',
  'unicode-segmenter',
  'mdast-util-.*',
  'micromark.*',
  'unist-util-.*',
  'decode-named-character-reference',
  'character-entities.*',
  'devlop',
  'ccount',
  'escape-string-regexp',
  'longest-streak',
  'markdown-table',
  'zwitch',
];
/**
 * Settings common to both projects. Jest leaves a file untransformed when its path matches
 * `transformIgnorePatterns`; the negative lookahead takes the listed packages out of that, so
 * `node_modules/zwitch` is transformed and an unlisted package is not.
 */
const shared = {
  clearMocks: true,
  testPathIgnorePatterns: ['/node_modules/', '/android/', '/dist/', '/e2e/'],
  transformIgnorePatterns: [`node_modules/(?!(${modulePackages.join('|')}))`],
};

/**
 * Runs the `.test.ts` files in plain Node. The pattern does not match `.test.tsx`, so no test runs
 * in both projects. The `caller` data tells Babel presets that ask for it to build for the web
 * platform.
 */
const logic = {
  ...shared,
  displayName: 'logic',
  testEnvironment: 'node',
  testMatch: ['**/*.test.ts'],
  setupFiles: ['./test-setup/device.js'],
  transform: { '\\.[jt]sx?$': ['babel-jest', { caller: { name: 'metro', bundler: 'metro', platform: 'web' } }] },
  moduleNameMapper: { '^@/(.*)$': '<rootDir>/$1' },
};

const components = {
  ...shared,
  displayName: 'components',
  preset: 'jest-expo/android',
  resolver: 'react-native-worklets/jest/resolver',
  testMatch: ['**/*.test.tsx'],
  setupFiles: ['./test-setup/device.js', './test-setup/components.js'],
  moduleNameMapper: { '\\.css$': '<rootDir>/test-setup/styleSheet.js', '^@/(.*)$': '<rootDir>/$1' },
};

// The first use of React Native in a test takes seconds on a busy machine.
module.exports = { projects: [logic, components], testTimeout: 60_000 };
