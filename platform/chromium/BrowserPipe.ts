import type { Readable, Writable } from 'node:stream';
import { type BrowserMessage, BrowserSession } from './BrowserSession';

const END = '\0';

/** The two pipes to the browser. It talks there about itself and about each of its pages. A zero byte ends each message. */
export class BrowserPipe {
  /** The talk about the browser itself. */
  readonly browser = new BrowserSession((message) => this.write(message));
  private readonly pages = new Map<string, BrowserSession>();
  private readonly unfinished: Buffer[] = [];

  constructor(
    private readonly toBrowser: Writable,
    fromBrowser: Readable,
  ) {
    fromBrowser.on('data', (bytes: Buffer) => this.receive(bytes));
    fromBrowser.on('close', () => {
      for (const session of [this.browser, ...this.pages.values()]) session.end();
    });
    // Errors of the pipes are ignored: a browser that has ended is noticed when they close.
    for (const stream of [toBrowser, fromBrowser]) stream.on('error', () => {});
    this.browser.on('Target.detachedFromTarget', ({ sessionId }) => {
      this.pages.get(sessionId)?.end();
      this.pages.delete(sessionId);
    });
  }

  /** Opens a session with a page, or with the developer tools of one. */
  async attach(targetId: string): Promise<BrowserSession> {
    const { sessionId } = await this.browser.send('Target.attachToTarget', { targetId, flatten: true });
    const page = new BrowserSession((message) => this.write({ ...message, sessionId }));
    this.pages.set(sessionId, page);
    return page;
  }

  private write(message: object): void {
    this.toBrowser.write(JSON.stringify(message) + END);
  }

  private receive(bytes: Buffer): void {
    let start = 0;
    for (let end = bytes.indexOf(END); end >= 0; end = bytes.indexOf(END, start)) {
      const text = Buffer.concat([...this.unfinished.splice(0), bytes.subarray(start, end)]).toString();
      // Each message waits for its turn, so that whoever awaited the one before can go on first.
      setImmediate(() => this.pass(JSON.parse(text)));
      start = end + 1;
    }
    if (start < bytes.length) this.unfinished.push(bytes.subarray(start));
  }

  private pass(message: BrowserMessage): void {
    const session = message.sessionId ? this.pages.get(message.sessionId) : this.browser;
    session?.receive(message);
  }
}
