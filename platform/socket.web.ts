import type { SocketFacility } from './socket';

export const socket: SocketFacility = {
  takesHeaders: false,
  open: (address) => {
    const opened = new WebSocket(address);
    opened.binaryType = 'arraybuffer';
    return opened;
  },
};
