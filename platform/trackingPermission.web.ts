import type { LoadTrackingPermission } from './trackingPermission';

const granted = async () => ({ status: 'granted' });

export const loadTrackingPermission: LoadTrackingPermission = () => ({
  getTrackingPermissionsAsync: granted,
  requestTrackingPermissionsAsync: granted,
});
