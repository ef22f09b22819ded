import { readFile } from 'node:fs/promises';
import { join } from 'node:path';

import { Refused } from '../../replies';
import type { Call } from '../../router';
import type { ServiceParts } from '../../serviceParts';
import type { StartValue } from '../../serviceState';

const waitlistData = (start: StartValue) => ({
  activity: start('activity', {
    id: 1,
    documentId: 'a1',
    code: 'velta-pro',
    title: 'Velta Pro',
    endAt: null as string | null,
    realCount: 11,
    paddedCount: 100,
    enabled: true,
    createdAt: '2026-01-01T00:00:00Z',
    updatedAt: '2026-01-01T00:00:00Z',
  }),
  /** The older form of an entry, with all but the id under `attributes`. */
  nested: start('nestedActivity', false),
  /** User ids with their numbers in the queue. */
  queue: new Map<string, number>(),
});

const refuse = (status: number, message: string) => new Refused({ status, body: { error: { message } } });

/** The content service that keeps the Pro waitlist: a token in place of a signature, and no envelope. */
export function waitlist({ routes, state }: ServiceParts) {
  const known = state.part(waitlistData);

  function admitted({ headers, params }: Call) {
    if (!/^Bearer \S/.test(headers.authorization ?? '')) throw refuse(401, 'Missing or invalid credentials');
    if (params.code && params.code !== known().activity.code) throw refuse(404, 'No such activity');
    return known();
  }

  routes.open('GET /cms/api/activities', (call) => {
    const { activity, nested } = admitted(call);
    const { id, ...attributes } = { ...activity, displayCount: activity.realCount + activity.paddedCount };
    const wanted = call.query.get('filters[code][$eq]') ?? activity.code;
    const entry = nested ? { id, attributes } : { id, ...attributes };
    return { body: { data: wanted === activity.code ? [entry] : [], meta: {} } };
  });

  routes.open('POST /cms/api/activities/:code/register', (call) => {
    const { activity, queue } = admitted(call);
    const { userId } = call.body;
    if (typeof userId !== 'string') throw refuse(400, 'userId must be a text');
    if (!queue.has(userId)) queue.set(userId, ++activity.realCount);
    return { body: { data: { queueNo: queue.get(userId) } } };
  });

  routes.open('GET /cms/api/activities/:code/queue', (call) => {
    const queueNo = admitted(call).queue.get(call.query.get('userId') ?? '');
    if (!queueNo) throw refuse(404, 'Not registered');
    return { body: { data: { queueNo } } };
  });

  routes.open('GET /rurivud/hero/velta-pro-artifact.png', async () => ({
    headers: { 'content-type': 'image/png' },
    body: await readFile(join(__dirname, 'proArtifact.png')),
  }));
}
