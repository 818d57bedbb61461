import type { EventEmitter } from 'node:events';
import type { Protocol } from 'puppeteer-core';
import { LoadError, type Preload, type WindowEvents } from '../index';
import { buildPageScript, type FromPage, TO_PAGE, TO_SHELL, type ToPage } from '../pageScript';
import { decodeMessage, encodeMessage } from '../wire';
import type { BrowserSession } from './BrowserSession';

const CONSOLE_LEVELS: Record<string, number> = { debug: 0, warning: 2, error: 3, assert: 3 };

/** What a page asks of the window around it. */
export interface PageOwner {
  events: EventEmitter<WindowEvents>;
  getSetting(): ToPage & { kind: 'setting' };
  onCloseRequest(): void;
  onResize(): void;
  /** The page is in sight again, whoever has brought the window back. */
  onSeen(): void;
  onLockScreen(isLocked: boolean): void;
}

/** The documents that one window shows over time: their loading, their messages and their console. */
export class WindowPage {
  url = '';
  isLoading = false;

  /** The script worlds of the documents, by the browser's id. The browser vouches for their origin. */
  private readonly contexts = new Map<number, { origin: string; isTop: boolean }>();
  private pendingLoad: { loaderId?: string; settle(error?: Error): void } | undefined;
  private lastLoadedId: string | undefined;
  private wasReady = false;
  /** How far the page has come in keeping its window open. */
  private readonly hold = { isWanted: false, isAsked: false };
  /** Another document is on its way, and the page that holds its window only makes room for it. */
  private isNavigating = false;

  constructor(
    private readonly session: BrowserSession,
    private readonly topFrameId: string,
    private readonly preload: Preload | undefined,
    private readonly owner: PageOwner,
  ) {}

  async prepare(): Promise<void> {
    this.followLoading();
    this.followMessages();
    this.followConsole();
    this.session.on('Page.frameStartedNavigating', ({ frameId, navigationType }) => {
      if (frameId === this.topFrameId && !/sameDocument/i.test(navigationType)) this.isNavigating = true;
    });
    this.session.on('Page.frameStoppedLoading', ({ frameId }) => {
      if (frameId === this.topFrameId) this.isNavigating = false;
    });
    this.session.on('Page.javascriptDialogOpening', ({ type }) => {
      if (type === 'beforeunload') this.keepOpen({ isAsked: true });
    });
    await Promise.all([
      this.session.send('Page.enable'),
      this.session.send('Page.setLifecycleEventsEnabled', { enabled: true }),
      this.session.send('Runtime.enable'),
      this.session.send('Runtime.addBinding', { name: TO_SHELL }),
      this.session.send('Page.addScriptToEvaluateOnNewDocument', { source: buildPageScript(this.preload) }),
    ]);
  }

  load(url: string): Promise<void> {
    this.abortLoad();
    return new Promise((resolve, reject) => {
      const load: NonNullable<typeof this.pendingLoad> = { settle: (error) => (error ? reject(error) : resolve()) };
      this.pendingLoad = load;
      this.session.send('Page.navigate', { url }).then(
        ({ loaderId, errorText }) => {
          load.loaderId = loaderId;
          if (errorText) load.settle(new LoadError(errorText, 'the address could not be loaded'));
          // A change of the fragment alone has no loader, and a small page can be done before this answer arrives.
          else if (!loaderId || loaderId === this.lastLoadedId) load.settle();
        },
        (error: Error) => load.settle(new LoadError('ERR_FAILED', error.message)),
      );
    });
  }

  abortLoad(): void {
    this.pendingLoad?.settle(new LoadError('ERR_ABORTED', 'the load was given up'));
    this.pendingLoad = undefined;
  }

  /** Delivers to the document at the top of the window. Messages for pages reach only the preload's origin. */
  async post(message: ToPage): Promise<void> {
    const receivers = [...this.contexts].filter(
      ([, { isTop, origin }]) => isTop && (message.kind !== 'message' || origin === this.preload?.origin),
    );
    await Promise.all(receivers.map(([id]) => this.deliver(id, message)));
  }

  /** The page asks the operator by itself. The browser's own question would only stand before that. */
  private keepOpen(step: Partial<WindowPage['hold']>): void {
    Object.assign(this.hold, step);
    if (!this.hold.isWanted || !this.hold.isAsked) return;
    Object.assign(this.hold, { isWanted: false, isAsked: false });
    const accept = this.isNavigating;
    this.session
      .send('Page.handleJavaScriptDialog', { accept })
      .then(() => (accept ? undefined : this.post({ kind: 'kept' })))
      .catch(() => {});
  }

  private async deliver(executionContextId: number, message: ToPage): Promise<void> {
    const call = {
      functionDeclaration: `function (text) { window.${TO_PAGE}?.(text); }`,
      arguments: [{ value: encodeMessage(message) }],
      executionContextId,
    };
    // The message is dropped when its document is gone.
    await this.session.send('Runtime.callFunctionOn', call).catch(() => {});
  }

  private followLoading(): void {
    const setLoading = (isLoading: boolean) => (event: { frameId: string }) => {
      if (event.frameId !== this.topFrameId || !this.pendingLoad) return;
      this.isLoading = isLoading;
      this.owner.events.emit(isLoading ? 'did-start-loading' : 'did-stop-loading');
    };
    this.session.on('Page.frameStartedLoading', setLoading(true));
    this.session.on('Page.frameStoppedLoading', setLoading(false));
    this.session.on('Page.frameNavigated', ({ frame }) => {
      if (frame.id === this.topFrameId && this.pendingLoad) this.url = frame.url + (frame.urlFragment ?? '');
    });
    this.session.on('Page.navigatedWithinDocument', ({ frameId, url }) => {
      if (frameId === this.topFrameId) this.url = url;
    });
    this.session.on('Page.lifecycleEvent', ({ frameId, loaderId, name }) => {
      if (frameId !== this.topFrameId || !this.url) return;
      if (name === 'DOMContentLoaded' && !this.wasReady) {
        this.wasReady = true;
        this.owner.events.emit('ready-to-show');
      }
      if (name !== 'load') return;
      this.lastLoadedId = loaderId;
      // Any load that ends after ours was accepted is ours, or that of a page to which ours has led on.
      if (this.pendingLoad?.loaderId) this.pendingLoad.settle();
    });
  }

  private followMessages(): void {
    this.session.on('Runtime.executionContextCreated', ({ context: { id, origin, auxData } }) => {
      if (!auxData?.isDefault) return;
      this.contexts.set(id, { origin: origin === '://' ? 'null' : origin, isTop: auxData.frameId === this.topFrameId });
    });
    this.session.on(
      'Runtime.executionContextDestroyed',
      (event) => void this.contexts.delete(event.executionContextId),
    );
    this.session.on('Runtime.executionContextsCleared', () => this.contexts.clear());
    this.session.on('Runtime.bindingCalled', ({ executionContextId, payload }) => {
      try {
        this.receive(executionContextId, decodeMessage(payload) as FromPage);
      } catch (error) {
        this.owner.events.emit('console-message', 3, `A message of the page was dropped: ${error}`, 0);
      }
    });
  }

  private receive(contextId: number, received: FromPage): void {
    const context = this.contexts.get(contextId);
    if (!context) return;
    if (received.kind === 'message') {
      if (context.origin !== this.preload?.origin) return;
      this.owner.events.emit('page-message', received.message, (message) => {
        // The browser uses ids again after a navigation. The answer must reach the very document that asked.
        if (this.contexts.get(contextId) === context) this.deliver(contextId, { kind: 'message', message });
      });
    }
    if (!context.isTop) return;
    if (received.kind === 'lock-screen' && context.origin === this.preload?.origin) {
      this.owner.onLockScreen(received.isLocked);
    }
    if (received.kind === 'hello') {
      this.deliver(contextId, this.owner.getSetting());
      // The browser lets only a page hold its window that the operator has touched, and a show may run by the desk
      // alone.
      this.session.send('Runtime.evaluate', { expression: '0', userGesture: true }).catch(() => {});
    }
    if (received.kind === 'hold') this.keepOpen({ isWanted: true });
    if (received.kind === 'shortcut') this.owner.events.emit('shortcut', received.key);
    if (received.kind === 'resize') this.owner.onResize();
    if (received.kind === 'seen') this.owner.onSeen();
    if (received.kind === 'close') this.owner.onCloseRequest();
  }

  private followConsole(): void {
    let isReleasePlanned = false;
    const report = (level: number, text: string, line = 0) => {
      this.owner.events.emit('console-message', level, text, line + 1);
      if (isReleasePlanned) return;
      isReleasePlanned = true;
      // The browser keeps every logged object alive for us until we let go of it.
      setTimeout(() => {
        isReleasePlanned = false;
        this.session.send('Runtime.releaseObjectGroup', { objectGroup: 'console' }).catch(() => {});
      }, 1000).unref();
    };
    const describe = (value: Protocol.Runtime.RemoteObject) => value.description ?? String(value.value);

    this.session.on('Runtime.consoleAPICalled', ({ type, args, stackTrace }) => {
      report(CONSOLE_LEVELS[type] ?? 1, args.map(describe).join(' '), stackTrace?.callFrames[0]?.lineNumber);
    });
    this.session.on('Runtime.exceptionThrown', ({ exceptionDetails: { text, exception, lineNumber } }) => {
      report(3, exception ? `${text} ${describe(exception)}` : text, lineNumber);
    });
  }
}
