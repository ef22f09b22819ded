import type { DeviceFilesFacility } from './deviceFiles';
import { fetchBytes } from './fetchBytes';

export const deviceFiles: DeviceFilesFacility = {
  readBytes: fetchBytes,
};
