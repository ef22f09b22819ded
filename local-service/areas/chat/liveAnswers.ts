import type { ServerResponse } from 'node:http';
import { setTimeout as wait } from 'node:timers/promises';

import type { Block } from './chatData';
import { withOwnAddress } from './sourcePages';

export type StreamEvent = Partial<Block> & { deltaMessage?: string; error?: string };

/** One moment of an answer. */
export interface Step {
  waitMs?: number;
  /** Changes the answer and is sent. */
  event?: StreamEvent;
  /** Sent as it is, in place of the event if there is one. */
  raw?: string;
  /** Cuts the connections; the answer itself goes on. */
  cut?: boolean;
}

export interface LiveAnswer {
  block: Block;
  listeners: Set<ServerResponse>;
}

export const framed = (event: unknown) => `data: ${JSON.stringify(event)}\n\n`;

export const END_MARK = 'data: [DONE]\n\n';

export const isRunning = ({ status }: Block) => status === 'running';

export function applyEvent(block: Block, { deltaMessage = '', error, ...fields }: StreamEvent) {
  Object.assign(block, { message: block.message + deltaMessage, updateTime: Date.now(), ...fields });
  if (error !== undefined) block.status = 'final';
  // The app reads a smaller number as seconds.
  if (!isRunning(block)) block.thinkMs ??= Math.max(1000, (block.answerStartTime ?? Date.now()) - block.createTime);
}

export function listen({ listeners }: LiveAnswer, response: ServerResponse) {
  response.writeHead(200, { 'content-type': 'text/event-stream; charset=utf-8', 'cache-control': 'no-cache' });
  response.flushHeaders();
  listeners.add(response);
  response.on('close', () => listeners.delete(response));
}

/** Lives through an answer, whether or not anybody listens. Somebody else may end it meanwhile. */
export async function playAnswer({ block, listeners }: LiveAnswer, steps: Iterable<Step>) {
  for (const { waitMs, event, raw, cut } of steps) {
    if (waitMs) {
      // A waiting answer must not keep a closed service alive.
      await wait(waitMs, undefined, { ref: false });
      if (!isRunning(block)) return;
    }
    if (event) applyEvent(block, event);
    const text = raw ?? (event && framed(event));
    for (const response of listeners) {
      if (text) response.write(withOwnAddress(text, response.req.headers));
      if (cut) response.destroy();
    }
  }
  if (isRunning(block)) applyEvent(block, { status: 'final' });
  for (const response of listeners) response.end();
}
