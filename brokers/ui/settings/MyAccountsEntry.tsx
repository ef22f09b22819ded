/** The row of the settings home that leads to the broker accounts. */
export const MyAccountsEntry = () => null;
