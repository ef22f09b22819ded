export const order = {
  status: {
    '0': 'Submitted',
    '1': 'Partially Filled',
    '2': 'Filled',
    '3': 'Cancelling',
    '4': 'Partially Filled, cancelled',
    '5': 'Cancelled',
    '6': 'Submit failed',
    '7': 'Error',
    '8': 'Expired',
    '9': 'Cancel failed',
    '15': 'Unknown',
  },
};
