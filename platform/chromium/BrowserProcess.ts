import { type ChildProcess, spawn } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { EventEmitter, once } from 'node:events';
import { readlinkSync, unlinkSync } from 'node:fs';
import { hostname } from 'node:os';
import { join } from 'node:path';
import type { Readable, Writable } from 'node:stream';
import { setTimeout as delay } from 'node:timers/promises';
import type { Protocol } from 'puppeteer-core';
import type { Display, PageHostOptions, PageSession, WindowOptions } from '../index';
import { BrowserPipe } from './BrowserPipe';
import type { BrowserSession } from './BrowserSession';
import { getBrowserArguments, getProfileArguments, getProfilePath } from './browserArguments';
import { requireBrowser } from './findBrowser';
import { type DownloadPlace, PageRuleKeeper } from './PageRuleKeeper';

const OPEN_WINDOW_LIMIT_MS = 20_000;
const CLOSE_LIMIT_MS = 5000;
/** How long the news of the browser's end may take once its pipes have closed. */
const END_NEWS_MS = 1000;
/** How long the path of the temp folder may be: the browser makes a socket there, whose path holds 100 bytes. */
const LONGEST_TEMP_PATH = 55;

export interface OpenedWindow {
  targetId: string;
  windowId: number;
  page: BrowserSession;
}

/**
 * The running browser. No driver stands between: one would have every thread of a page wait for the shell, and every
 * request of a show copied to it.
 */
export class BrowserProcess {
  private readonly events = new EventEmitter<{ 'window-opened': [] }>();
  private readonly firstWindow = once(this.events, 'window-opened');

  private constructor(
    private readonly child: ChildProcess,
    private readonly pipe: BrowserPipe,
    readonly pageRules: PageRuleKeeper,
    private readonly openByLaunch: ((url: string) => () => void) | undefined,
  ) {}

  get session(): BrowserSession {
    return this.pipe.browser;
  }

  static async launch(options: PageHostOptions, headless: boolean, downloads: DownloadPlace): Promise<BrowserProcess> {
    const executablePath = requireBrowser();
    forgetRenamedComputer(options.userDataPath);
    const env: NodeJS.ProcessEnv = { ...process.env, BREAKPAD_DUMP_LOCATION: options.crashDumpsPath };
    if (Buffer.byteLength(env.TMPDIR ?? '') > LONGEST_TEMP_PATH) env.TMPDIR = '/tmp';

    const child = spawn(executablePath, getBrowserArguments(options, headless), {
      env,
      // The browser leads a process group, which can be ended as a whole. Windows would open a console for it.
      detached: process.platform !== 'win32',
      stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
    });
    const pipe = new BrowserPipe(child.stdio[3] as Writable, child.stdio[4] as Readable);
    const ended = failAtExit(child, executablePath);
    const prepared = prepare(pipe.browser, options).catch(async (error) => {
      // The pipes of a browser that ends may close before the news of its end comes, which says more.
      await Promise.race([ended, delay(END_NEWS_MS)]);
      throw error;
    });
    await Promise.race([prepared, ended]);

    // Only a further launch on the same profile gives a window without tabs and address bar.
    const openByLaunch = (url: string) => {
      const messenger = spawn(executablePath, [...getProfileArguments(options), `--app=${url}`], {
        env,
        stdio: 'ignore',
      });
      messenger.on('error', () => {});
      return () => void messenger.kill();
    };
    const pageRules = new PageRuleKeeper(pipe.browser, downloads);
    child.once('exit', () => pageRules.stop());
    return new BrowserProcess(child, pipe, pageRules, headless ? undefined : openByLaunch);
  }

  onExit(listener: (exitCode: number | null, signal: NodeJS.Signals | null) => void): void {
    this.child.once('exit', listener);
  }

  /** Opens a window on its empty page, or on one of the given colour. */
  async openWindow({ emptyPage, backgroundColor = '#000' }: WindowOptions): Promise<OpenedWindow> {
    const mark = randomUUID();
    const background = `<title>\u200b</title><html style="background:${backgroundColor}"><!--${mark}-->`;
    const url = emptyPage ? `${emptyPage}#${mark}` : `data:text/html,${encodeURIComponent(background)}`;
    const appeared = this.waitForPage(mark);
    const endMessenger = this.openByLaunch?.(url);
    try {
      const created = endMessenger ?? this.session.send('Target.createTarget', { url, newWindow: true });
      const [{ targetId }] = await Promise.all([appeared, created]);
      const { windowId } = await this.session.send('Browser.getWindowForTarget', { targetId });
      this.events.emit('window-opened');
      return { targetId, windowId, page: await this.attach(targetId) };
    } catch (error) {
      endMessenger?.();
      throw error;
    }
  }

  /** Gives the pages of an origin their rights. Without this they would have to ask the operator. */
  async trustPages(origin: string): Promise<void> {
    const grant = (name: string) =>
      this.session.send('Browser.setPermission', { permission: { name }, setting: 'granted', origin }).catch(() => {});
    await Promise.all(['idle-detection', 'persistent-storage'].map(grant));
  }

  async readDisplays(): Promise<Display[]> {
    const { screenInfos } = await this.session.send('Emulation.getScreenInfos').catch((error: Error) => {
      throw new Error(`The browser does not report its displays. Please update it. (${error.message})`);
    });
    return screenInfos.map(({ label, left, top, width, height, isPrimary, ...available }) => ({
      label,
      bounds: { x: left, y: top, width, height },
      workArea: {
        x: available.availLeft,
        y: available.availTop,
        width: available.availWidth,
        height: available.availHeight,
      },
      isPrimary,
    }));
  }

  /**
   * Opens a session that fetches into the cache of an origin. The browser keeps a cache for each site, so the fetches
   * come from an unseen document of that origin. Any document will do.
   */
  async openPageSession(origin: string): Promise<PageSession> {
    // The browser makes an unseen document only while it has a window.
    await this.firstWindow;
    const { targetId } = await this.session.send('Target.createTarget', {
      url: 'about:blank',
      hidden: true,
      background: true,
    });
    const page = await this.attach(targetId);
    await page.send('Page.navigate', { url: `${origin}/blank.txt` });
    return {
      fetchCached: (url) =>
        evaluate(
          page,
          `fetch(${JSON.stringify(url)}, { cache: 'force-cache' }).then((r) => r.blob().then(() => r.status))`,
        ),
      close: async () => void (await this.session.send('Target.closeTarget', { targetId })),
    };
  }

  async close(): Promise<void> {
    this.pageRules.stop();
    const { child } = this;
    if (child.exitCode !== null || child.signalCode !== null) return;
    const exited = once(child, 'exit');
    this.session.send('Browser.close').catch(() => {});
    await Promise.race([exited, delay(CLOSE_LIMIT_MS, undefined, { ref: false })]);
    // The browser leads a process group of its own; whatever is left of it goes now.
    try {
      if (process.platform === 'win32' || !child.pid) child.kill('SIGKILL');
      else process.kill(-child.pid, 'SIGKILL');
    } catch {
      // An error means that nothing was left to end.
    }
    await exited;
  }

  /** Opens a session with a page, or with the developer tools of one. */
  attach(targetId: string): Promise<BrowserSession> {
    return this.pipe.attach(targetId);
  }

  private waitForPage(mark: string): Promise<Protocol.Target.TargetInfo> {
    return new Promise((resolve, reject) => {
      let isLate = false;
      const look = ({ targetInfo }: Protocol.Target.TargetCreatedEvent) => {
        if (targetInfo.type !== 'page' || !targetInfo.url.includes(mark)) return;
        clearTimeout(timer);
        this.session.off('Target.targetCreated', look).off('Target.targetInfoChanged', look);
        resolve(targetInfo);
        // Nobody waits for a late window any more. It would get no page, and stay black in front of the others.
        if (isLate) this.session.send('Target.closeTarget', { targetId: targetInfo.targetId }).catch(() => {});
      };
      const timer = setTimeout(() => {
        isLate = true;
        reject(new Error('The browser did not open a window.'));
      }, OPEN_WINDOW_LIMIT_MS).unref();
      this.session.on('Target.targetCreated', look).on('Target.targetInfoChanged', look);
    });
  }
}

export async function evaluate<T>(page: BrowserSession, expression: string): Promise<T> {
  const { result, exceptionDetails } = await page.send('Runtime.evaluate', {
    expression,
    awaitPromise: true,
    returnByValue: true,
  });
  if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
  return result.value;
}

/**
 * Deletes the lock of a browser that ran under another name of this computer and was killed. The next browser would take
 * it for that of another computer and never start.
 */
function forgetRenamedComputer(userDataPath: string): void {
  const lock = join(getProfilePath(userDataPath), 'SingletonLock');
  try {
    // The lock is a link to the name of the computer and the process id.
    if (!readlinkSync(lock).startsWith(`${hostname()}-`)) unlinkSync(lock);
  } catch {
    // In general there is none.
  }
}

function failAtExit(child: ChildProcess, program: string): Promise<never> {
  return new Promise((_, reject) => {
    child.once('error', reject);
    child.once('exit', (status, signal) =>
      reject(new Error(`The browser ended at once (${signal ?? status}). To see why, start ${program} yourself.`)),
    );
  });
}

/** Settles what holds for all pages, before the first one opens. */
async function prepare(browser: BrowserSession, { pageCookie, pagePort, acceptsCertificateError }: PageHostOptions) {
  browser.on('Security.certificateError', ({ eventId, requestURL }) => {
    const action = acceptsCertificateError(requestURL) ? 'continue' : 'cancel';
    browser.send('Security.handleCertificateError', { eventId, action }).catch(() => {});
  });
  const letPagesIn = async () => {
    const rules = { url: 'http://127.0.0.1', httpOnly: true, sameSite: 'Strict', sourcePort: await pagePort } as const;
    await browser.send('Storage.setCookies', { cookies: [{ ...pageCookie, ...rules }] });
  };
  await Promise.all([
    browser.send('Target.setDiscoverTargets', { discover: true }),
    letPagesIn(),
    browser.send('Security.enable'),
    browser.send('Security.setOverrideCertificateErrors', { override: true }),
  ]);
}
