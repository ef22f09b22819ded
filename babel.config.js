module.exports = function (api) {
  // Jest has no `import()` of its own: there it becomes a `require` inside a promise.
  const plugins = api.env('test') ? ['@babel/plugin-transform-dynamic-import'] : [];
  return { presets: ['babel-preset-expo'], plugins };
};
