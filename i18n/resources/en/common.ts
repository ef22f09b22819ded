export const common = {
  cancel: 'Cancel',
  confirm: 'Confirm',
};
