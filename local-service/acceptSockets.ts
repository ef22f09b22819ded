/*
 * Settles what becomes of an HTTP upgrade request: it goes on to the upstream, is refused with a
 * bare HTTP status, is cut, or becomes a WebSocket. The returned listener hands the request to
 * `accept`, which looks for a route or a rule by path, records the call, checks the signature and
 * only then takes the rule. After the handshake either the rule's events are played or the route
 * gets the socket. The record goes on growing while the socket lives.
 */
import { once } from 'node:events';
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { setTimeout as wait } from 'node:timers/promises';

import { type WebSocket, WebSocketServer } from 'ws';

import { parsedText, queryRecord, type RecordedCall } from './requestLog';
import type { Rule } from './rules';
import { complain, type ServiceParts } from './serviceParts';
import { expectedSignature } from './signature';
import { passSocketOn } from './upstream';

function refuse(connection: Duplex, status: string, reason: string) {
  complain(reason);
  connection.end(`HTTP/1.1 ${status}\r\nConnection: close\r\n\r\n`);
}

/** Keeps what comes through the socket; gives the list that grows. */
function recordMessages(socket: WebSocket, record: RecordedCall): unknown[] {
  // The record and the caller share this one array, so `playRule` and readers of `calls` see the
  // same messages.
  const messages: unknown[] = (record.messages = []);
  socket.on('message', (message: Buffer, binary) => {
    messages.push(binary ? message.length : parsedText(message.toString()));
  });
  socket.on('close', (code) => (record.closeCode = code));
  socket.on('error', (error) => complain(`socket ${record.path}: ${error}`));
  return messages;
}

const typeOf = (message: unknown) => (message as { type?: unknown } | null)?.type;

/** Plays what a test has written down for this socket; without events it stays silent. */
async function playRule(socket: WebSocket, messages: unknown[], { events = [], gapMs, close }: Rule) {
  for (const event of events) {
    const awaited = (event as { await?: unknown } | null)?.await;
    // The whole list is searched, so a message that came before this step satisfies it at once.
    // The recording listener was added first, so the list has already grown when `once` resolves.
    if (awaited) while (!messages.some((message) => typeOf(message) === awaited)) await once(socket, 'message');
    else socket.send(typeof event === 'string' ? event : JSON.stringify(event));
    if (gapMs) await wait(gapMs);
  }
  if (close) socket.close(close);
}

export function acceptSockets({ routes, rules, calls }: ServiceParts, upstream?: URL) {
  const server = new WebSocketServer({ noServer: true });

  async function accept(request: IncomingMessage, connection: Duplex, head: Buffer) {
    const { headers } = request;
    const { pathname: path, searchParams: query } = new URL(`http://localhost${request.url}`);
    const route = routes.findSocket(path);
    const target = { name: `WS ${path}`, signed: false };
    if (!route && !rules.has(target)) {
      if (upstream) return passSocketOn(request, connection, head, upstream);
      return refuse(connection, '404 Not Found', `nothing answers the socket ${path}`);
    }

    const record: RecordedCall = { method: 'WS', path, query: queryRecord(query), headers, body: '', time: Date.now() };
    // Recorded ahead of the signature check, so a socket refused with 403 is in `calls` too.
    calls.push(record);
    // The phone signs its sockets, over the path alone; a browser can send no headers.
    if (headers.signature && headers.signature !== expectedSignature('GET', path, headers, '')) {
      return refuse(connection, '403 Forbidden', `wrong signature: socket ${path}`);
    }
    const rule = rules.take(target);
    if (rule?.delayMs) await wait(rule.delayMs);
    // This comes before the handshake, so the caller sees a failed connection and no close code.
    if (rule?.drop) return connection.destroy();
    server.handleUpgrade(request, connection, head, (socket) => {
      const messages = recordMessages(socket, record);
      // A rule that only delays still lets the route have the socket. With events or a close code
      // the rule plays alone and the route is not called.
      if (!rule?.events && !rule?.close) return route?.({ socket, query, headers });
      playRule(socket, messages, rule).catch((error: unknown) => complain(`socket ${path}: ${error}`));
    });
  }

  return (request: IncomingMessage, connection: Duplex, head: Buffer) => {
    // An 'error' event without a listener would be thrown and end the process.
    connection.on('error', () => connection.destroy());
    accept(request, connection, head).catch((error: unknown) => {
      complain(`socket ${request.url} failed: ${error}`);
      connection.destroy();
    });
  };
}
