import { copyFile, mkdir, mkdtemp, rename, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { basename, dirname, join } from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';
import type { Protocol } from 'puppeteer-core';
import { findFreePath } from '../findFreePath';
import type { PageRules } from '../index';
import type { BrowserSession } from './BrowserSession';

/** How long a file that has arrived waits for its place. After that it goes where the operator looks for downloads. */
const PLACE_LIMIT_MS = 2000;

interface RuledWindow {
  page: BrowserSession;
  rules: PageRules;
  /** The addresses that the page has just asked new windows for, until those windows appear. */
  asked: string[];
}

export interface DownloadPlace {
  /** The folder where the operator looks for downloads that no rule has placed. */
  getFolder(): string;
  /** Tells the operator that a file has arrived but could not be moved to its place. */
  tellFailure(fileName: string, reason: string): Promise<unknown>;
}

interface Download {
  /** Where the file goes. Without a path it is dropped. */
  target?: string;
  /** Tells whoever placed the file that it has come, or with an error that it never will. */
  end(error?: Error): void;
}

interface OpenedWindow {
  by: RuledWindow;
  verdict?: ReturnType<NonNullable<PageRules['judgeWindow']>>;
}

/**
 * Applies the rules for what pages open and download. A browser asks nobody before it opens a window, so a refused one
 * is closed at once and its download cancelled. While any window has rules, every download arrives in a folder of ours
 * first and is moved from there.
 */
export class PageRuleKeeper {
  private readonly ruled = new Map<string, RuledWindow>();
  private readonly opened = new Map<string, OpenedWindow>();
  /** The downloads whose files have not come yet. */
  private readonly underWay = new Map<string, Download>();
  /** What finds out the place of each download that has begun. */
  private readonly placing = new Map<string, Promise<void>>();
  private makingArrivals: Promise<string> | undefined;
  private arrivals: string | undefined;

  constructor(
    private readonly browser: BrowserSession,
    private readonly downloads: DownloadPlace,
  ) {
    browser.on('Target.targetCreated', ({ targetInfo }) => this.noticeTarget(targetInfo));
    browser.on('Target.targetInfoChanged', ({ targetInfo }) => this.judge(targetInfo.targetId, targetInfo.url));
    browser.on('Target.targetDestroyed', ({ targetId }) => void this.opened.delete(targetId));
    browser.on('Browser.downloadWillBegin', (download) => {
      this.placing.set(
        download.guid,
        this.begin(download).catch(() => {}),
      );
    });
    browser.on('Browser.downloadProgress', (progress) => void this.follow(progress).catch(() => {}));
  }

  async set(targetId: string, page: BrowserSession, rules: PageRules): Promise<void> {
    const window: RuledWindow = { page, rules, asked: [] };
    this.ruled.set(targetId, window);
    page.on('Page.windowOpen', ({ url }) => {
      const waiting = [...this.opened].find(([, { by, verdict }]) => by === window && !verdict);
      if (waiting) this.judge(waiting[0], url);
      else window.asked.push(url);
    });
    this.makingArrivals ??= mkdtemp(join(tmpdir(), 'downloads-')).catch((error) => {
      // The disk may only be full for a moment, so the next window tries again.
      this.makingArrivals = undefined;
      throw error;
    });
    this.arrivals = await this.makingArrivals;
    await this.browser.send('Browser.setDownloadBehavior', {
      behavior: 'allowAndName',
      downloadPath: this.arrivals,
      eventsEnabled: true,
    });
  }

  /** Forgets a window, and closes the windows that ran unseen for it. */
  async forget(targetId: string): Promise<void> {
    const window = this.ruled.get(targetId);
    if (!window) return;
    this.ruled.delete(targetId);
    for (const [id, { by, verdict }] of this.opened) {
      if (by === window && verdict === 'hidden') this.close(id);
    }
    await this.release();
  }

  /** Ends everything. A file that is still on its way will not come. */
  stop(): void {
    for (const download of this.underWay.values()) download.end(new Error('The browser has ended.'));
    this.underWay.clear();
    if (this.arrivals) void rm(this.arrivals, { recursive: true, force: true }).catch(() => {});
  }

  /**
   * Lets files arrive in the usual way again, once no window has rules. A file may still be on its way when its window
   * closes, and the browser would not tell of its arrival any more.
   */
  private async release(): Promise<void> {
    if (this.ruled.size > 0 || this.underWay.size > 0) return;
    await this.browser.send('Browser.setDownloadBehavior', { behavior: 'default' });
  }

  private noticeTarget({ targetId, type, openerId = '', url }: Protocol.Target.TargetInfo): void {
    const by = this.ruled.get(openerId) ?? this.opened.get(openerId)?.by;
    if (!by || type !== 'page') return;
    this.opened.set(targetId, { by });
    this.judge(targetId, by.asked.shift() ?? url);
  }

  private judge(targetId: string, url: string): void {
    const window = this.opened.get(targetId);
    if (!window || window.verdict || !url || url === 'about:blank') return;
    window.verdict = window.by.rules.judgeWindow?.(url) ?? 'open';
    if (window.verdict === 'refuse') this.close(targetId);
    if (window.verdict === 'hidden') void this.hide(targetId, window.by).catch(() => {});
  }

  /**
   * Puts the window of a new page out of sight, unless the page is only a new tab of the window that its link stands
   * in. That one must stay.
   */
  private async hide(targetId: string, by: RuledWindow): Promise<void> {
    const [windowId, ownId] = await Promise.all(
      [targetId, [...this.ruled].find(([, window]) => window === by)?.[0]].map(async (id) => {
        const { windowId } = await this.browser.send('Browser.getWindowForTarget', { targetId: id });
        return windowId;
      }),
    );
    if (windowId === undefined || windowId === ownId) return;
    await this.browser.send('Browser.setWindowBounds', { windowId, bounds: { windowState: 'minimized' } });
  }

  private close(targetId: string): void {
    this.browser.send('Target.closeTarget', { targetId }).catch(() => {});
  }

  private async begin({ frameId, guid, url, suggestedFilename }: Protocol.Browser.DownloadWillBeginEvent) {
    if (!this.arrivals) return;
    this.judge(frameId, url);
    const window = this.opened.get(frameId);
    const download: Download = { end() {} };
    const ended = new Promise<void>((resolve, reject) => {
      download.end = (error) => (error ? reject(error) : resolve());
    });
    ended.catch(() => {});
    this.underWay.set(guid, download);
    if (window?.verdict === 'refuse') {
      await this.browser.send('Browser.cancelDownload', { guid });
      return;
    }
    // Until the window behind the download is known, the file is to go where the operator would look for it.
    download.target = join(this.downloads.getFolder(), basename(suggestedFilename));
    const owner = window?.by ?? (await this.findOwner(frameId));
    const path = await owner?.rules.placeDownload?.(suggestedFilename, ended);
    if (path) download.target = path;
  }

  /** The window with rules in which a frame lies, however deep. */
  private async findOwner(frameId: string): Promise<RuledWindow | undefined> {
    const own = this.ruled.get(frameId);
    if (own) return own;
    for (const window of this.ruled.values()) {
      const { frameTree } = await window.page.send('Page.getFrameTree');
      if (listFrames(frameTree).includes(frameId)) return window;
    }
    const { targetInfos } = await this.browser.send('Target.getTargets');
    const parent = targetInfos.find(({ targetId }) => targetId === frameId)?.parentFrameId;
    return parent ? this.findOwner(parent) : undefined;
  }

  private async follow({ guid, state }: Protocol.Browser.DownloadProgressEvent): Promise<void> {
    if (state === 'inProgress') return;
    // A small file is there before its place is known. A page that hangs must not hold the file back for good.
    await Promise.race([this.placing.get(guid), delay(PLACE_LIMIT_MS, undefined, { ref: false })]);
    this.placing.delete(guid);
    const download = this.underWay.get(guid);
    if (!this.arrivals || !download) return;
    const arrived = join(this.arrivals, guid);
    if (state === 'completed' && download.target) await this.move(arrived, download.target);
    await rm(arrived, { force: true });
    // The browser also cancels what is on its way when its last window closes.
    download.end(state === 'completed' ? undefined : new Error('The download was cancelled.'));
    this.underWay.delete(guid);
    await this.release();
  }

  private async move(arrived: string, target: string): Promise<void> {
    try {
      await mkdir(dirname(target), { recursive: true });
      const path = target.startsWith(this.downloads.getFolder()) ? await findFreePath(target) : target;
      // A copy is the way out where the two folders lie on different disks.
      await rename(arrived, path).catch(() => copyFile(arrived, path));
    } catch (error) {
      await this.downloads.tellFailure(basename(target), (error as Error).message);
    }
  }
}

const listFrames = ({ frame, childFrames = [] }: Protocol.Page.FrameTree): string[] => [
  frame.id,
  ...childFrames.flatMap(listFrames),
];
