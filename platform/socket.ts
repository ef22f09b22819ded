export interface SocketFacility {
  /** Whether the opening request can carry headers. Where it can't, the page's own origin has to add them. */
  takesHeaders: boolean;
  /** Binary messages arrive as array buffers. */
  open(address: string, headers?: Record<string, string>): WebSocket;
}

/** React Native's socket takes a third argument that the standard lacks. */
type SocketWithHeaders = new (
  address: string,
  protocols: undefined,
  options: { headers: Record<string, string> },
) => WebSocket;

export const socket: SocketFacility = {
  takesHeaders: true,
  open: (address, headers = {}) => {
    const opened = Object.keys(headers).length
      ? new (WebSocket as unknown as SocketWithHeaders)(address, undefined, { headers })
      : new WebSocket(address);
    opened.binaryType = 'arraybuffer';
    return opened;
  },
};
