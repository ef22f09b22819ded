const expoConfig = require('eslint-config-expo/flat');
const { defineConfig, globalIgnores } = require('eslint/config');

module.exports = defineConfig([
  globalIgnores(['dist/', 'android/', 'ios/', '.expo/', 'e2e/results/', 'uniwind-types.d.ts']),
  expoConfig,
  {
    // Without this, the search for import rings reads all of node_modules.
    settings: { 'import/ignore': ['node_modules/'] },
    rules: { 'import/no-cycle': ['error', { ignoreExternal: true }] },
  },
  {
    files: ['jest.setup.js', '**/*.test.{ts,tsx}'],
    languageOptions: { globals: { jest: 'readonly' } },
  },
]);
