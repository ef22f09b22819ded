import { type IncomingHttpHeaders, type IncomingMessage, request as httpRequest, type ServerResponse } from 'node:http';
import { isIP } from 'node:net';
import type { Duplex } from 'node:stream';

/** Whether a page of this service calls. A foreign site can give this machine a name of its own, but no number. */
function isOwnPage({ origin, host }: IncomingHttpHeaders) {
  if (origin !== `http://${host}`) return false;
  const name = new URL(origin).hostname.replace(/^\[|\]$/g, '');
  return name === 'localhost' || isIP(name) !== 0;
}

/** The development server answers only its own pages, and so opens its debugger to no other: ours pass as such. */
function forwarded(request: IncomingMessage, upstream: URL) {
  const headers = { ...request.headers, host: upstream.host };
  if (isOwnPage(request.headers)) headers.origin = upstream.origin;
  return { method: request.method, host: upstream.hostname, port: upstream.port, path: request.url, headers };
}

/** Hands a call on to the development server and its answer back, piece by piece. */
export function passOn(request: IncomingMessage, response: ServerResponse, upstream: URL) {
  const onward = httpRequest(forwarded(request, upstream), (reply) => {
    response.writeHead(reply.statusCode ?? 502, reply.headers);
    response.flushHeaders();
    reply.on('error', () => response.destroy());
    reply.pipe(response);
  });
  onward.on('error', (error) => {
    if (response.headersSent) return response.destroy();
    response.writeHead(502, { 'content-type': 'text/plain' }).end(`The development server does not answer: ${error}`);
  });
  response.on('close', () => onward.destroy());
  request.pipe(onward);
}

/** The same for a socket of the development server. */
export function passSocketOn(request: IncomingMessage, socket: Duplex, head: Buffer, upstream: URL) {
  const onward = httpRequest(forwarded(request, upstream));
  const giveUp = () => socket.destroy();
  socket.on('error', () => onward.destroy());
  socket.on('close', () => onward.destroy());
  onward.on('error', giveUp);
  onward.on('response', giveUp);
  onward.on('upgrade', (reply, peer, peerHead) => {
    const headers = reply.rawHeaders.flatMap((text, index) =>
      index % 2 ? [] : [`${text}: ${reply.rawHeaders[index + 1]}`],
    );
    socket.write(['HTTP/1.1 101 Switching Protocols', ...headers, '', ''].join('\r\n'));
    socket.write(peerHead);
    peer.write(head);
    peer.on('error', giveUp).on('close', giveUp);
    socket.on('error', () => peer.destroy()).on('close', () => peer.destroy());
    peer.pipe(socket).pipe(peer);
  });
  onward.end();
}
