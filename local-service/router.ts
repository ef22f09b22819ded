import type { IncomingHttpHeaders, ServerResponse } from 'node:http';

import type { WebSocket } from 'ws';

import { failure, Refused, type Reply } from './replies';
import type { Rule } from './rules';

export interface Call {
  method: string;
  /** The address as it was asked for, with its query. */
  url: string;
  path: string;
  query: URLSearchParams;
  headers: IncomingHttpHeaders;
  params: Record<string, string>;
  bytes: Buffer;
  /** The JSON body; an empty record when there is none. */
  body: Record<string, unknown>;
  rule?: Rule;
  /** For answers that grow: write here and return nothing. */
  response: ServerResponse;
}

export interface SocketCall {
  socket: WebSocket;
  query: URLSearchParams;
  headers: IncomingHttpHeaders;
}

type Answer = (call: Call) => Reply | void | Promise<Reply | void>;

export interface Route {
  method: string;
  segments: string[];
  answer: Answer;
  signed: boolean;
  question: boolean;
}

export type SocketRoute = (call: SocketCall) => void;

const isParam = (segment: string | undefined) => segment?.startsWith(':') ?? false;

function fits(route: Route, segments: string[]) {
  return (
    route.segments.length === segments.length &&
    route.segments.every((segment, index) => isParam(segment) || segment === segments[index])
  );
}

/** Fixed names come before ids, from the left. */
function fixedNamesFirst(a: Route, b: Route) {
  const index = a.segments.findIndex((segment, at) => isParam(segment) !== isParam(b.segments[at]));
  return index < 0 ? 0 : Number(isParam(a.segments[index])) - Number(isParam(b.segments[index]));
}

function decoded(segment: string) {
  try {
    return decodeURIComponent(segment);
  } catch {
    throw new Refused(failure(400, `"${segment}" is not encoded correctly`));
  }
}

export function createRouter() {
  const routes: Route[] = [];
  const sockets = new Map<string, SocketRoute>();

  function add(pattern: string, answer: Answer, kind: { signed: boolean; question?: boolean }) {
    const [method = '', path = ''] = pattern.split(' ');
    routes.push({ method, segments: path.split('/'), answer, question: false, ...kind });
    routes.sort(fixedNamesFirst);
  }

  return {
    /** A call of the product's API: `signed('GET /bot/api/chats/:chatId', …)`. */
    signed: (pattern: string, answer: Answer) => add(pattern, answer, { signed: true }),
    /** A question, which the rules can answer in pieces. */
    question: (pattern: string, answer: Answer) => add(pattern, answer, { signed: true, question: true }),
    /** Web pages, collectors and whatever else comes without a signature. */
    open: (pattern: string, answer: Answer) => add(pattern, answer, { signed: false }),
    socket: (path: string, accept: SocketRoute) => void sockets.set(path, accept),

    findSocket: (path: string) => sockets.get(path),
    find(method: string, path: string): Route | undefined {
      const segments = path.split('/');
      return routes.find((route) => route.method === method && fits(route, segments));
    },
    params(route: Route, path: string): Record<string, string> {
      const segments = path.split('/');
      return Object.fromEntries(
        route.segments.flatMap((name, index) =>
          isParam(name) ? [[name.slice(1), decoded(segments[index] ?? '')]] : [],
        ),
      );
    },
  };
}

export type Router = ReturnType<typeof createRouter>;
