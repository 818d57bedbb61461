import { EventEmitter } from 'node:events';
import type { CDPEvents, CDPSession } from 'puppeteer-core';

/** How long an answer may take. A page that hangs must not hold up its window for good. */
const ANSWER_LIMIT_MS = 180_000;

interface Answer {
  result?: unknown;
  error?: { message: string };
}

/** What the browser sends: the answer to the call with this id, or an event. */
export interface BrowserMessage extends Answer {
  id?: number;
  /** The session with a page that this belongs to. */
  sessionId?: string;
  method?: keyof CDPEvents;
  params?: CDPEvents[keyof CDPEvents];
}

let lastCallId = 0;

/** A talk with the browser or with one of its pages: calls, their answers, and events. */
export class BrowserSession extends EventEmitter<{ [Name in keyof CDPEvents]: [CDPEvents[Name]] }> {
  private readonly calls = new Map<number, (answer: Answer) => void>();
  private hasEnded = false;

  constructor(private readonly post: (message: object) => void) {
    super();
    this.setMaxListeners(0);
  }

  /** Resolves to the answer. Fails when the browser refuses the call, or when what it is about has gone. */
  readonly send: CDPSession['send'] = (method, params) =>
    new Promise((resolve, reject) => {
      const id = ++lastCallId;
      const settle = ({ result, error }: Answer) => {
        clearTimeout(limit);
        this.calls.delete(id);
        if (error) reject(new Error(`${method}: ${error.message}`));
        else resolve(result as never);
      };
      const limit = setTimeout(() => settle({ error: { message: 'no answer' } }), ANSWER_LIMIT_MS).unref();
      this.calls.set(id, settle);
      if (this.hasEnded) this.end();
      else this.post({ id, method, params });
    });

  receive({ id, method, params, ...answer }: BrowserMessage): void {
    if (id) this.calls.get(id)?.(answer);
    else if (method) this.emit(method, params as never);
  }

  end(): void {
    this.hasEnded = true;
    for (const settle of this.calls.values()) settle({ error: { message: 'it has been closed' } });
  }
}
