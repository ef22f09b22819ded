/*
 * Plays the service's side of a dictation over a websocket, with the same transcript whatever
 * audio comes in. Text messages go to obey, which moves the phase from waiting to ready to ended
 * and sends the replies. Binary messages go to hear, which checks them against that phase and
 * counts them.
 */
import { parsedText } from '../../requestLog';
import type { SocketCall } from '../../router';
import { complain, type ServiceParts } from '../../serviceParts';

const FRAME_BYTES = 640;
const FRAMES_UNTIL_PARTIAL = 10;

/** Hears "apple" whatever is said. */
function dictation({ socket }: SocketCall) {
  let phase: 'waiting' | 'ready' | 'ended' = 'waiting';
  let frames = 0;
  const send = (message: Record<string, unknown>) => socket.send(JSON.stringify(message));

  function hear(frame: Buffer) {
    if (phase !== 'ready') complain(`dictation: audio ${phase === 'waiting' ? 'before "ready"' : 'after "end"'}`);
    if (frame.length !== FRAME_BYTES)
      complain(`dictation: a frame of ${frame.length} bytes in place of ${FRAME_BYTES}`);
    frames += 1;
    // An equality and not a threshold, so the partial goes out once, on the tenth frame. At the
    // announced 20 ms a frame that is after 200 ms of audio.
    if (frames === FRAMES_UNTIL_PARTIAL) send({ type: 'partial', raw_text: 'app' });
  }

  function obey(type: unknown) {
    if (type === 'start') {
      send({ type: 'accepted', trace_id: 'tr-1' });
      send({ type: 'ready', trace_id: 'tr-1', max_duration_ms: 60_000, audio: { frame_ms: 20 } });
      phase = 'ready';
    } else if (type === 'end') {
      phase = 'ended';
      send({ type: 'processing' });
      send({ type: 'done', final_text: 'apple', raw_text: 'app le' });
    } else if (type !== 'cancel') {
      complain(`dictation: unknown message ${type}`);
    }
  }

  socket.on('message', (message: Buffer, binary) => {
    if (binary) hear(message);
    else obey((parsedText(message.toString()) as { type?: unknown } | null)?.type);
  });
}

export function voice({ routes }: ServiceParts) {
  routes.socket('/model/api/v1/voice/input', dictation);
  routes.socket('/api/voice/ws', dictation);
}
