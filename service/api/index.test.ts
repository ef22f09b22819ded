import * as servicePackage from '.';

test("the package loads without a phone, as on the website's server", () => {
  expect(servicePackage.StockApi).toBeDefined();
});
