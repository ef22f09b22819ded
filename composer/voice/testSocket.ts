/** A socket whose other end is the test. */
export class TestSocket {
  static opened: TestSocket[] = [];
  static get last() {
    return TestSocket.opened.at(-1)!;
  }

  readyState = 0;
  binaryType = '';
  sent: unknown[] = [];
  onopen?: () => void;
  onmessage?: (event: { data: unknown }) => void;
  onerror?: () => void;
  onclose?: (event: { code: number; reason: string }) => void;

  constructor(
    readonly url: string,
    readonly protocols?: unknown,
    readonly options?: { headers: Record<string, string> },
  ) {
    TestSocket.opened.push(this);
  }

  send(data: unknown) {
    this.sent.push(typeof data === 'string' ? JSON.parse(data) : data);
  }
  close() {
    this.readyState = 2;
  }

  accept() {
    this.readyState = 1;
    this.onopen?.();
  }
  say(event: unknown) {
    this.onmessage?.({ data: typeof event === 'object' ? JSON.stringify(event) : event });
  }
  end() {
    this.readyState = 3;
    this.onclose?.({ code: 1006, reason: '' });
  }
}
