import { createServer } from 'node:http';
import type { AddressInfo, Socket } from 'node:net';

import { acceptSockets } from './acceptSockets';
import { answerCalls } from './answerCalls';
import { areas } from './areas';
import { createServiceParts } from './serviceParts';

export interface LocalServiceOptions {
  /** 0 or none: any free port. */
  port?: number;
  /** The built browser app. */
  filesDir?: string;
  /** The development server, which gets every call that no endpoint takes. */
  upstream?: string;
}

export interface LocalService {
  port: number;
  url: string;
  close(): Promise<void>;
}

/** The stand-in for the product's service. Several run side by side, each with data of its own. */
export async function startLocalService(options: LocalServiceOptions = {}): Promise<LocalService> {
  const parts = createServiceParts();
  for (const area of areas) area(parts);

  const upstream = options.upstream ? new URL(options.upstream) : undefined;
  const server = createServer(answerCalls(parts, { filesDir: options.filesDir, upstream }));
  // The caller closes idle connections: a busy one would still send into a connection that has just been closed here.
  server.keepAliveTimeout = 0;
  server.on('upgrade', acceptSockets(parts, upstream));
  // The server itself forgets a connection once it has become a socket.
  const connections = new Set<Socket>();
  server.on('connection', (connection) => {
    connections.add(connection);
    connection.on('close', () => connections.delete(connection));
  });

  await new Promise<void>((resolve, reject) => {
    server.once('error', reject).listen(options.port ?? 0, resolve);
  });
  const { port } = server.address() as AddressInfo;

  return {
    port,
    url: `http://localhost:${port}`,
    close: () =>
      new Promise((resolve) => {
        server.close(() => resolve());
        for (const connection of connections) connection.destroy();
      }),
  };
}
