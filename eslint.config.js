const expoConfig = require('eslint-config-expo/flat');
const importSort = require('eslint-plugin-simple-import-sort');
const { defineConfig, globalIgnores } = require('eslint/config');

const floors = require('./scripts/floorsRule');

module.exports = defineConfig([
  globalIgnores(['dist/', 'android/', 'ios/', '.expo/', 'e2e/results/', 'uniwind-types.d.ts']),
  expoConfig,
  {
    // Without this, the search for import rings reads all of node_modules.
    settings: { 'import/ignore': ['node_modules/'] },
    plugins: { 'import-sort': importSort },
    rules: {
      'import-sort/imports': 'error',
      'import/no-cycle': ['error', { ignoreExternal: true }],
      // Libraries that a device may lack, or that plain Node cannot load, are required at first use.
      '@typescript-eslint/no-require-imports': 'off',
    },
  },
  {
    files: ['**/*.{ts,tsx}'],
    // The service package's entry point is for outsiders; tests and their fakes may reach anywhere.
    ignores: ['service/api/index.ts', '**/*.{test,bench}.{ts,tsx}', '**/test[A-Z]*.{ts,tsx}'],
    plugins: { house: { rules: { floors } } },
    rules: { 'house/floors': 'error' },
  },
  {
    files: ['**/*.{ts,tsx}'],
    ignores: ['i18n/useTranslation.ts'],
    rules: {
      'no-restricted-imports': [
        'error',
        {
          name: 'react-i18next',
          importNames: ['useTranslation'],
          message: 'The one of @/i18n/useTranslation brings the texts along.',
        },
      ],
    },
  },
  {
    files: ['scripts/*.js'],
    languageOptions: { globals: { __dirname: 'readonly' } },
  },
  {
    // A fixture that needs no other one still takes a pattern as its first argument.
    files: ['e2e/**'],
    rules: { 'no-empty-pattern': 'off' },
  },
  {
    files: ['test-setup/*.js', '**/*.test.{ts,tsx}'],
    languageOptions: { globals: { jest: 'readonly' } },
  },
]);
