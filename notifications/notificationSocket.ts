import { socket as socketFacility } from '@/platform/socket';

export interface NotificationSocketHandlers {
  onOpen: () => void;
  onMessage: (text: string) => void;
  onClose: (event: { code: number; reason: string }) => void;
  onError: (error?: unknown) => void;
}

export interface NotificationSocket {
  send: (text: string) => void;
  /** Nothing is reported afterwards, not even the close. */
  close: () => void;
}

const OPEN = 1;

function frameText(data: unknown): string | Promise<string> | undefined {
  if (typeof data === 'string') return data;
  if (data instanceof ArrayBuffer || ArrayBuffer.isView(data)) return new TextDecoder().decode(data);
  return typeof Blob !== 'undefined' && data instanceof Blob ? data.text() : undefined;
}

/** In a browser the headers are left out. */
export function createBrowserNotificationSocket(
  url: string,
  handlers: NotificationSocketHandlers,
  { headers }: { headers?: Record<string, string> } = {},
): NotificationSocket {
  const socket = socketFacility.open(url, headers);
  let isClosed = false;
  /** Reading a blob takes time, and later frames must not overtake it. */
  let delivered = Promise.resolve();

  async function deliver(data: unknown) {
    const read = frameText(data);
    const text = typeof read === 'object' ? await read : read;
    if (text !== undefined && !isClosed) handlers.onMessage(text);
  }

  socket.onopen = () => {
    if (!isClosed) handlers.onOpen();
  };
  socket.onerror = () => {
    if (!isClosed) handlers.onError();
  };
  socket.onmessage = ({ data }) => {
    delivered = delivered.then(() => deliver(data)).catch(() => undefined);
  };
  socket.onclose = ({ code, reason }) => {
    if (isClosed) return;
    isClosed = true;
    handlers.onClose({ code, reason });
  };

  return {
    send: (text) => {
      if (!isClosed && socket.readyState === OPEN) socket.send(text);
    },
    close: () => {
      if (isClosed) return;
      isClosed = true;
      try {
        socket.close();
      } catch {
        // It was not open.
      }
    },
  };
}
