export const error = {
  '401': 'Your login status has expired, please login in again',
  '503': 'The network is unstable, please check the network and try again.',
  '100014': 'Too many verification code attempts. Please try again later.',
  '101004': 'Too many verification code attempts. Please try again later.',
  '1000003': 'Please enter the correct password',
  '1000009': 'Please enter the correct account',
  '1000032': 'This account has already been bound',
  '1000093': 'Cannot match old password',
  '1010002': 'Send too frequently, please try again in 10 minutes',
  '1010005': 'Verification failed, please try again',
  '1011007': 'Only email registration is available in this region.',
  '1030004': 'New password must be different',
  '1600001': "This feature isn't available yet.",
  '1600002': 'Connect your Quintara account first.',
  '1600004': 'This Quintara account is linked to another Velta account. Disconnect it first.',
  mysterious_error:
    'A mysterious error has occurred, please contact customer service for help Mysterious code: {{code}}',
};
