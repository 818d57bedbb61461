/*
 * Runs the settings view and the manager view of the companion program as two separate windows,
 * and steers the exports that their pages start. A request's tag picks the view, which is raised
 * if live and opened otherwise. On the hardware console an export is placed in a temporary folder
 * and its page is told where. Elsewhere the page's attempt to open the export is refused, and this
 * process asks for a path and downloads the file itself. The notes act on the view that is named,
 * or else on the sender's.
 */
import { once } from 'node:events';
import { mkdir, readdir, rm } from 'node:fs/promises';
import type { IncomingMessage } from 'node:http';
import { basename, extname, join } from 'node:path';
import type { Platform, PlatformWindow } from '../../platform/index';
import { getAppTempSubdir } from '../../utils/cleanStaleTempFiles';
import { isServiceCommand, openRequest } from '../../utils/deviceServiceEndpoint';
import { GetWebFileUrl } from '../../utils/getWebFileUrl';
import { companionButtonExportUrl, DEV_SERVER_ORIGIN, isDevelopment } from '../config';
import { appLog, messageOf, warnOf } from '../log';
import { getWindowRecord, type WindowOptionsRecord } from '../packagedConfig';
import { WindowSlot, WindowSlotMap } from '../store';
import { followWriting } from '../tool/writeWhole';
import { ShellMessage } from './bridgeProtocol';
import { ChildWindow, type ChildWindowHost, failedToOpen, mergeWindowRecord, withQuery } from './ChildWindow';
import { saveDialog } from './fileDialogs';
import { downloadFile, withinLimit } from './files/serviceFiles';
import { limitWindowMovePosition } from './limitWindowMovePosition';
import { sendToPage } from './pageMessages';
import { ShellCode } from './shellResult';

/**
 * These strings travel: a request names its view by one of them in `isCompanionTag`, and the page
 * receives one as `companionTag` in its URL. A changed value has to change on both sides.
 */
export enum CompanionWindowType {
  COMPANION_SETTING = 'companionSetting',
  COMPANION_MANAGER = 'companionManager',
}

/**
 * Kept without a dot, as the filter of the save dialog wants it. The code that builds or compares
 * file names adds the dot.
 */
const CONFIG_EXTENSION = 'companionconfig';

const VIEW_NAMES = {
  [CompanionWindowType.COMPANION_SETTING]: '设置界面',
  [CompanionWindowType.COMPANION_MANAGER]: '管理界面',
};

interface Host extends ChildWindowHost {
  platform: Platform;
  /**
   * Asked anew at each use instead of being read once when the windows are created.
   */
  isConsoleRuntime(): boolean;
}

export interface CompanionRequest extends WindowOptionsRecord {
  /** The view that the request is about, as a `CompanionWindowType`. */
  isCompanionTag?: string;
  companionSwitch?: boolean;
  runtime?: string;
}

/**
 * Whatever is not exactly the settings tag, a missing or unknown one included, means the manager
 * view, so a lookup in `windows` by the result cannot miss.
 */
const readView = (tag: string | undefined) =>
  tag === CompanionWindowType.COMPANION_SETTING
    ? CompanionWindowType.COMPANION_SETTING
    : CompanionWindowType.COMPANION_MANAGER;

/** The windows of the companion program's manager: its settings view and its manager view, each at most once. */
export function createCompanionWindows(host: Host) {
  const { platform, clock, getConfig, isConsoleRuntime } = host;
  const closedLine = (view: CompanionWindowType) => `companion${VIEW_NAMES[view]}已关闭，销毁窗口对象和缓存`;
  const windows = {
    [CompanionWindowType.COMPANION_SETTING]: new ChildWindow(
      host,
      WindowSlot.companionSetting,
      closedLine(CompanionWindowType.COMPANION_SETTING),
    ),
    [CompanionWindowType.COMPANION_MANAGER]: new ChildWindow(
      host,
      WindowSlot.companionManage,
      closedLine(CompanionWindowType.COMPANION_MANAGER),
    ),
  };

  function openCompanion(request: CompanionRequest = {}) {
    const record = mergeWindowRecord(getWindowRecord(getConfig(), 'companion'), request);
    appLog.info('openCompanion config', JSON.stringify(record), isConsoleRuntime());
    const view = readView(request.isCompanionTag);
    const url = isDevelopment()
      ? `${DEV_SERVER_ORIGIN}/entry/companion-manage${record.routerData ?? ''}`
      : GetWebFileUrl(record).url;
    // A raised window has to leave here. Its page rules and `closed` listener were attached when
    // it was opened, and a second listener would log its closing twice.
    if (windows[view].live) {
      windows[view].bringUp();
      return undefined;
    }
    try {
      const window = windows[view].open({
        record,
        url: withQuery(url, { t: clock.now(), companionTag: view }),
        // Only the settings view reports to the main page that it is ready.
        onShown: () => view === CompanionWindowType.COMPANION_SETTING && tellReady(record.name ?? ''),
      });
      // The raw tag is compared, not `view`: a request without a tag opens the manager view too,
      // but its window may be moved without this limit.
      if (isConsoleRuntime() && request.isCompanionTag === CompanionWindowType.COMPANION_MANAGER) {
        limitWindowMovePosition(platform, window);
      }
      // Both rules keep hold of `window`, so that the save dialog and the download message go to
      // the window whose page started the export.
      window.setPageRules({
        judgeWindow: (url) => judgeWindow(url, window),
        placeDownload: (fileName, ended) => placeDownload(fileName, ended, window),
      });
      window.events.on('closed', () => appLog.info(`companion${VIEW_NAMES[view]}已关闭 closed`));
    } catch (error) {
      return failedToOpen('openCompanion', error, '打开第三方插件窗口失败');
    }
    return undefined;
  }

  function tellReady(name: string): void {
    const main = platform.getAllWindows().find(({ id }) => id === WindowSlotMap.get(WindowSlot.main));
    sendToPage(main, ShellMessage.companionReady, { name });
  }

  /**
   * On the hardware console the exported buttons go where the console finds them. The window that they come from learns
   * of it, and asks where they are to go. The other one would ask the same.
   */
  async function placeDownload(
    fileName: string,
    ended: Promise<void>,
    window: PlatformWindow,
  ): Promise<string | undefined> {
    appLog.info('监听到下载');
    if (!isConsoleRuntime()) followWriting(fileName, ended);
    const tempPath = getAppTempSubdir('plugIn');
    // The folder must exist before `readdir` below, which fails on a missing one. With
    // `recursive`, a folder that is already there is no error.
    await mkdir(tempPath, { recursive: true });
    // Without a path from here, the caller gets no place for the download.
    if (!isConsoleRuntime()) return undefined;
    const path = join(tempPath, `${fileName}.${CONFIG_EXTENSION}`);
    // Earlier exports that went to no disk may still lie there. All that lies there is copied, and they might replace
    // newer files.
    for (const name of await readdir(tempPath)) {
      // Files with other extensions stay. The loop waits for each removal before the new path is
      // returned, as a late one could take the new export with it. `force` lets a file that has
      // vanished meanwhile pass without an error.
      if (extname(name) === `.${CONFIG_EXTENSION}`) await rm(join(tempPath, name), { recursive: true, force: true });
    }
    // The page hears of the folder before the path is handed back, so the file may not be there
    // yet when the message arrives.
    sendToPage(window, ShellMessage.companionDownload, { tag: 'download', fileName, tempPath });
    return path;
  }

  function judgeWindow(url: string, window: PlatformWindow) {
    // Only the part before the first `?` or `#` is searched: `/a?b=1#c` is judged by `/a`. An
    // export address that merely appears in a query therefore does not count.
    const isExport = url.split(/[?#]/, 1)[0]?.includes(companionButtonExportUrl) && !isServiceCommand(url);
    if (!isExport) return 'open';
    if (isConsoleRuntime()) return 'hidden';
    // The verdict has to be returned at once, so the download runs on unawaited. This `catch`
    // takes what its own error handling lets through, such as a failing message dialog.
    companionExportDownload(url, window).catch(warnOf('companion export'));
    return 'refuse';
  }

  // Asks for the same URL twice: first for the offered name alone, then for the content once a
  // path is chosen. Each request has its own time limit, so the time that the operator spends in
  // the dialog counts towards neither.
  async function companionExportDownload(url: string, window: PlatformWindow): Promise<void> {
    // An error before a path is chosen is reported under this pattern, a later one under the
    // chosen file's name.
    let target = `*.${CONFIG_EXTENSION}`;
    try {
      const options = {
        defaultPath: await withinLimit(clock, (signal) => readOfferedName(url, signal)),
        filters: [{ name: '', extensions: [CONFIG_EXTENSION] }],
      };
      const { code, data } = await saveDialog(platform.dialogs, options, window);
      if (code !== ShellCode.success || !data.filePath) return;
      target = data.filePath;
      await withinLimit(clock, (signal) => downloadFile(url, target, signal));
    } catch (error) {
      appLog.error('companion export', messageOf(error));
      await platform.dialogs.showUnsavedFile(basename(target), messageOf(error));
    }
  }

  // Without a tag both views are closed. With one, `readView` decides, so an unknown tag closes
  // the manager view.
  function companionCloseWindow(tag?: string): void {
    if (tag === undefined) {
      for (const window of Object.values(windows)) window.close();
      appLog.info('companionCloseWindow: 关闭所有companion窗口');
      return;
    }
    const view = readView(tag);
    const window = windows[view];
    // Worded before `close`, because afterwards `live` may no longer tell whether there was a
    // window.
    const outcome = window.live ? `关闭companion${VIEW_NAMES[view]}` : `companion${VIEW_NAMES[view]}窗口不存在`;
    window.close();
    appLog.info(`companionCloseWindow: ${outcome}`);
  }

  // Compares by identity, and gives undefined for a sender that is neither view, such as the main
  // window.
  function findSenderView(sender: PlatformWindow): CompanionWindowType | undefined {
    return Object.values(CompanionWindowType).find((view) => windows[view].live === sender);
  }
  // A request outranks the sender, even without a tag: sent from the settings window, `{}` acts on
  // the manager view. The sender counts only when no request comes along.
  const choose = (sender: PlatformWindow, request?: CompanionRequest) =>
    windows[
      request ? readView(request.isCompanionTag) : (findSenderView(sender) ?? CompanionWindowType.COMPANION_MANAGER)
    ];

  return {
    requests: { openCompanion },
    /** The notes of the pages. Each acts on the view that it names, or else on the window that it comes from. */
    notes: {
      companionMinimizeWindow: (sender: PlatformWindow, request?: CompanionRequest) =>
        choose(sender, request).minimize(),
      companionMaximizeWindow: (sender: PlatformWindow, request?: CompanionRequest) =>
        choose(sender, request).maximize(),
      companionWindowRestore: (sender: PlatformWindow, request?: CompanionRequest) => choose(sender, request).restore(),
      companionCloseWindow(sender: PlatformWindow, request?: CompanionRequest): void {
        appLog.info('companionCloseWindow before', JSON.stringify(request));
        // Unlike `choose`, this has no fallback to the manager view: a note without a request from
        // a window that is neither view passes undefined on, which closes both.
        companionCloseWindow(request ? readView(request.isCompanionTag) : findSenderView(sender));
        appLog.info('companionCloseWindow after', JSON.stringify(request));
      },
    },
  };
}

/** The file name that the reply's header offers in quotes, without its extensions. */
async function readOfferedName(url: string, signal: AbortSignal): Promise<string> {
  const request = openRequest(new URL(url), { method: 'GET', signal });
  // `once` also rejects when the request emits `error`, so a failed connection reaches the caller
  // instead of waiting for a reply.
  const [reply] = (await once(request.end(), 'response')) as [IncomingMessage];
  // Only the headers are needed, so the body is cut off. The empty listener is there because an
  // `error` event without a listener would be thrown.
  reply.on('error', () => {}).destroy();
  // `attachment; filename="Keys.v2.companionconfig"` gives `Keys`, as everything from the first
  // dot on is dropped. A name without quotes is not found and leads to the error below.
  const name = reply.headers['content-disposition']?.split('"')[1]?.split('.')[0];
  if (!name) throw new Error(`The companion program offers no file (${reply.statusCode}).`);
  return name;
}
