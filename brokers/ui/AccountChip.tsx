export type AccountChipProps = { scope: 'home'; allowPromo?: boolean } | { scope: 'chat'; chatId?: string };

/** Names the account that the next question is about. There are no accounts yet. */
export const AccountChip = (_props: AccountChipProps) => null;
