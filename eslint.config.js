const expoConfig = require('eslint-config-expo/flat');
const { defineConfig, globalIgnores } = require('eslint/config');

module.exports = defineConfig([
  globalIgnores(['dist/', 'android/', 'ios/', '.expo/', 'e2e/results/', 'uniwind-types.d.ts']),
  expoConfig,
  {
    // Without this, the search for import rings reads all of node_modules.
    settings: { 'import/ignore': ['node_modules/'] },
    rules: {
      'import/no-cycle': ['error', { ignoreExternal: true }],
      // Libraries that a device may lack, or that plain Node cannot load, are required at first use.
      '@typescript-eslint/no-require-imports': 'off',
    },
  },
  {
    // A fixture that needs no other one still takes a pattern as its first argument.
    files: ['e2e/**'],
    rules: { 'no-empty-pattern': 'off' },
  },
  {
    files: ['jest.setup*.js', '**/*.test.{ts,tsx}'],
    languageOptions: { globals: { jest: 'readonly' } },
  },
]);
