import type { ChatSsePayload } from './ssePayload';

export const eventText = (payload: Partial<ChatSsePayload> & Record<string, unknown>) =>
  `data: ${JSON.stringify(payload)}\n\n`;

/** Plays the platform's request: its text grows, then it ends in one of the platform's ways. */
export class TestRequest {
  /** All requests since the last `install`, in the order in which they were sent. */
  static sent: TestRequest[] = [];

  static install() {
    TestRequest.sent = [];
    globalThis.XMLHttpRequest = TestRequest as unknown as typeof XMLHttpRequest;
  }

  static get newest(): TestRequest {
    return TestRequest.sent.at(-1)!;
  }

  method = '';
  url = '';
  headers: Record<string, string> = {};
  body?: Record<string, unknown>;
  isAborted = false;

  readyState = 0;
  status = 0;
  responseText = '';
  onprogress?: () => void;
  onreadystatechange?: () => void;
  onload?: () => void;
  onerror?: () => void;
  ontimeout?: () => void;
  onabort?: () => void;

  open(method: string, url: string) {
    Object.assign(this, { method, url, readyState: 1 });
  }

  setRequestHeader(name: string, value: string) {
    this.headers[name] = value;
  }

  send(body?: string) {
    // Without these the phone keeps the text back until the end.
    if (!this.onprogress || !this.onreadystatechange) throw new Error('sent before it could report progress');
    this.body = body === undefined ? undefined : (JSON.parse(body) as Record<string, unknown>);
    TestRequest.sent.push(this);
  }

  abort() {
    this.isAborted = true;
    this.changeState(4);
    this.onabort?.();
  }

  receive(text: string) {
    this.status = 200;
    this.responseText += text;
    this.changeState(3);
    this.onprogress?.();
  }

  receiveEvents(...payloads: (Partial<ChatSsePayload> & Record<string, unknown>)[]) {
    this.receive(payloads.map(eventText).join(''));
  }

  finish(status = 200) {
    this.status = status;
    this.changeState(4);
    this.onload?.();
  }

  /** The phone puts its error message where the text was, the browser empties it. */
  fail(responseText = 'Software caused connection abort') {
    this.responseText = responseText;
    this.changeState(4);
    this.onerror?.();
  }

  private changeState(readyState: number) {
    this.readyState = readyState;
    this.onreadystatechange?.();
  }
}
