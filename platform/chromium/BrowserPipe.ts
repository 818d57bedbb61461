import type { Readable, Writable } from 'node:stream';
import type { ConnectionTransport } from 'puppeteer-core';

const END = '\0';

/** The two pipes to the browser, as the driver's way of talking with it. A zero byte ends each message. */
export class BrowserPipe implements ConnectionTransport {
  onmessage?: (message: string) => void;
  onclose?: () => void;
  private readonly unfinished: Buffer[] = [];

  constructor(
    private readonly toBrowser: Writable,
    fromBrowser: Readable,
  ) {
    fromBrowser.on('data', (bytes: Buffer) => this.receive(bytes));
    fromBrowser.on('close', () => this.onclose?.());
    // Errors of the pipes are ignored: a browser that has ended is noticed when they close.
    for (const stream of [toBrowser, fromBrowser]) stream.on('error', () => {});
  }

  send(message: string): void {
    this.toBrowser.write(message + END);
  }

  /** There is nothing to close here, since the pipes end with the browser. */
  close(): void {
    this.toBrowser.end();
  }

  private receive(bytes: Buffer): void {
    let start = 0;
    for (let end = bytes.indexOf(END); end >= 0; end = bytes.indexOf(END, start)) {
      const message = Buffer.concat([...this.unfinished.splice(0), bytes.subarray(start, end)]).toString();
      // Each message waits for its turn, so that whoever awaited the one before can go on first.
      setImmediate(() => this.onmessage?.(message));
      start = end + 1;
    }
    if (start < bytes.length) this.unfinished.push(bytes.subarray(start));
  }
}
