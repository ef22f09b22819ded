module.exports = function (api) {
  // Jest has no `import()` of its own: there it becomes a `require` inside a promise.
  if (api.env('test')) return { presets: ['babel-preset-expo'], plugins: ['@babel/plugin-transform-dynamic-import'] };
  if (!api.caller((caller) => caller?.platform === 'web')) return { presets: ['babel-preset-expo'] };

  // A browser has no second engine, and no use for the copy of each worklet's code that is made for one.
  const browserWorklets = { plugins: [['react-native-worklets/plugin', { omitNativeOnlyData: true }]] };
  return { presets: [browserWorklets, ['babel-preset-expo', { reanimated: false }]] };
};
