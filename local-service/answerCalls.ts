/*
 * Answers plain HTTP calls. CORS headers, preflights and the online check come first; a call that
 * no route, signature or rule claims goes to the upstream or the files with its body unread. The
 * rest are read, recorded, checked for their signature and led through the rule and the route, and
 * either of these two can supply the reply. What is thrown on the way ends in the catch of the
 * returned listener: `Refused` carries its own reply, and other errors become a 500.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { setTimeout as wait } from 'node:timers/promises';

import { sendFile } from './plainFiles';
import { failure, Refused, type Reply } from './replies';
import { parsedText, queryRecord } from './requestLog';
import type { Call } from './router';
import type { Rule } from './rules';
import { complain, type ServiceParts } from './serviceParts';
import { expectedSignature } from './signature';
import { passOn } from './upstream';

async function readBytes(request: IncomingMessage) {
  const chunks: Buffer[] = [];
  for await (const chunk of request) chunks.push(chunk as Buffer);
  return Buffer.concat(chunks);
}

/**
 * Names the caller's own origin, and `vary` tells caches that the reply differs by origin. Both
 * are set early, so that `writeHead` merges them into whatever reply follows, errors included.
 */
function allowOrigin({ headers }: IncomingMessage, response: ServerResponse) {
  if (!headers.origin) return;
  response.setHeader('access-control-allow-origin', headers.origin);
  response.setHeader('vary', 'Origin');
}

function answerPreflight({ headers }: IncomingMessage, response: ServerResponse) {
  response.setHeader('access-control-allow-methods', 'GET, HEAD, POST, PUT, PATCH, DELETE');
  response.setHeader('access-control-allow-headers', headers['access-control-request-headers'] ?? '*');
  response.writeHead(204).end();
}

function send(response: ServerResponse, { status = 200, headers, body = '' }: Reply) {
  // The rule may have cut the connection, or a route may have written to `response` itself. A
  // second head would throw.
  if (response.headersSent || response.destroyed) return;
  const plain = typeof body === 'string' || Buffer.isBuffer(body);
  // The reply's own headers are spread last, so a route can replace the content type chosen here.
  response.writeHead(status, { 'content-type': plain ? 'text/plain; charset=utf-8' : 'application/json', ...headers });
  response.end(plain ? body : JSON.stringify(body));
}

/**
 * Time for the flushed head to reach the caller before the connection is cut.
 */
const HEAD_ARRIVAL_MS = 100;

/** Waits and cuts as the rule says; gives its reply, if it has one of its own. */
async function followRule(rule: Rule, response: ServerResponse): Promise<Reply | undefined> {
  if (rule.delayMs) await wait(rule.delayMs);
  if (rule.drop && rule.takesEffect) {
    // A browser repeats a call by itself when the connection ends without the head of a reply.
    response.flushHeaders();
    await wait(HEAD_ARRIVAL_MS);
    response.destroy();
  }
  // An answer that the rule has written down is cut later.
  if (rule.drop && !rule.pieces && !rule.events) response.destroy();
  const { status, body } = rule;
  // A rule with neither field leaves the reply to the route. A status alone gives an empty body,
  // and a body alone gets status 200 in `send`.
  return status === undefined && body === undefined ? undefined : { status, body };
}

interface Surroundings {
  filesDir?: string;
  upstream?: URL;
}

export function answerCalls({ routes, rules, calls }: ServiceParts, { filesDir, upstream }: Surroundings) {
  /** Whatever is no endpoint belongs to the browser build. */
  async function answerPlain(request: IncomingMessage, response: ServerResponse, path: string) {
    if (upstream) return passOn(request, response, upstream);
    if (filesDir && (await sendFile(filesDir, request, response, path))) return;
    complain(`nothing answers ${request.method} ${path}`);
    send(response, failure(404, `Nothing answers ${request.method} ${path}`));
  }

  async function answer(request: IncomingMessage, response: ServerResponse) {
    const { method = 'GET', headers } = request;
    const url = `http://${headers.host ?? 'localhost'}${request.url}`;
    const { pathname: path, searchParams: query } = new URL(url);
    allowOrigin(request, response);
    if (method === 'OPTIONS') return answerPreflight(request, response);
    // The app asks this to learn whether it is online.
    if (method === 'HEAD' && path === '/') return send(response, {});

    const route = routes.find(method, path);
    // A signature header makes a call signed even where the route is open or absent, so it is
    // checked in those cases as well.
    const signed = route?.signed || headers.signature !== undefined;
    const target = { name: `${method} ${path}`, signed, question: route?.question };
    if (!route && !signed && !rules.has(target)) return answerPlain(request, response, path);

    const bytes = await readBytes(request);
    // For multipart bodies the signature is computed over empty text and the parsed body stays
    // empty; the route finds the content in `bytes`.
    const text = headers['content-type']?.startsWith('multipart/') ? '' : bytes.toString();
    const body = parsedText(text);
    const call = { method, url, path, query, headers, bytes, response };
    // A text, a number or null becomes an empty record, so routes can read fields without a check.
    const record = typeof body === 'object' && body !== null ? (body as Call['body']) : {};
    // These calls return before the recording, the signature check and the rules, so they leave no
    // trace in `calls`. They get no path parameters.
    if (path.startsWith('/_local/') && route) {
      return send(response, (await route.answer({ ...call, body: record, params: {} })) ?? {});
    }

    calls.push({ method, path, query: queryRecord(query), headers, body, time: Date.now() });
    if (signed && headers.signature !== expectedSignature(method, url, headers, text)) {
      complain(`wrong signature: ${method} ${url}`);
      return send(response, failure(403, `Wrong signature for ${method} ${url}`));
    }
    const rule = rules.take(target);
    // Kept as a function because the route must run at most once, either before the rule is
    // followed or after it.
    const carryOut = async () => route?.answer({ ...call, body: record, params: routes.params(route, path), rule });
    // With `takesEffect` the route does its work first, and the rule then delays, cuts or replaces
    // the reply. A test can so have a change that happened although its caller never heard of it.
    const taken = rule?.takesEffect ? await carryOut() : undefined;
    const ruled = rule && (await followRule(rule, response));
    if (response.destroyed) return;
    // A reply of the rule wins. Without `takesEffect` the route has not run at all by then.
    if (ruled) return send(response, ruled);
    if (!route) {
      if (!signed) return answerPlain(request, response, path);
      complain(`no such endpoint: ${method} ${path}`);
      return send(response, failure(404, `No such endpoint: ${method} ${path}`));
    }
    const reply = rule?.takesEffect ? taken : await carryOut();
    // A route that returns nothing is left to answer through the `response` in its call.
    if (reply) send(response, reply);
  }

  return (request: IncomingMessage, response: ServerResponse) => {
    answer(request, response).catch((error: unknown) => {
      if (error instanceof Refused) return send(response, error.reply);
      // A caller that hangs up while it still sends is no fault.
      if (request.destroyed && !request.complete) return;
      complain(`${request.method} ${request.url} failed: ${error instanceof Error ? error.stack : error}`);
      send(response, failure(500, String(error)));
    });
  };
}
