import { access } from 'node:fs/promises';
import { type Clock, pause } from '../../platform/clock';
import { LoadError, type PlatformWindow } from '../../platform/index';
import { GetWebFileUrl } from '../../utils/getWebFileUrl';
import { SOFTWARE_VECKEYBOARD } from '../appConstants';
import { DEV_SERVER_ORIGIN, isDevelopment } from '../config';
import { appLog, messageOf } from '../log';
import type { WindowOptionsRecord } from '../packagedConfig';

const SLOW_LOAD_MS = 2000;
/**
 * How long a load may take before it is started anew. That throws away what was loaded, so the limit is far longer than
 * that of a slow load.
 */
const STUCK_LOAD_MS = 30_000;
const RETRY_PAUSE_MS = 500;

/** Loads the application's page and tries again until it is there or the window is gone. Never fails. */
export async function loadWebUrl(window: PlatformWindow, record: WindowOptionsRecord, clock: Clock): Promise<void> {
  let url = '';
  try {
    if (isDevelopment()) {
      // In development, a page with a folder of its own in `entry/` is served under the name of that folder.
      const [, , entry, name] = record.fileUrl ?? [];
      url = entry === 'entry' ? `${DEV_SERVER_ORIGIN}/entry/${name}` : DEV_SERVER_ORIGIN;
      appLog.info(`[loadWebUrl] 开发环境，使用远程服务器: ${url}`);
      return await window.loadURL(`${url}?t=${clock.now()}`);
    }

    const page = GetWebFileUrl(record);
    url = page.url;
    await access(page.indexPath);
    appLog.info(`加载页面-地址: ${url}`);

    if (window.isLoading() || withoutQuery(window.getURL()) !== withoutQuery(url)) {
      while (!window.isDestroyed() && !(await attemptLoad(window, url, clock))) await pause(clock, RETRY_PAUSE_MS);
    } else if (record.name === SOFTWARE_VECKEYBOARD) {
      appLog.info(`加载页面-当前页已是目标页，veckeyboard 强制刷新: ${url}`);
      await window.reload({ ignoreCache: true });
    } else {
      appLog.info(`加载页面-跳过重复 load（当前页已是目标页）: ${url}`);
    }
  } catch (error) {
    appLog.error(`加载页面-错误: ${url}-->${JSON.stringify({ message: messageOf(error) })}`);
  }
}

const withoutQuery = (url: string) => url.split(/[?#]/)[0];

async function attemptLoad(window: PlatformWindow, url: string, clock: Clock): Promise<boolean> {
  const timers = [clock.after(SLOW_LOAD_MS, () => appLog.warn(`加载页面-超时：${url}`))];
  const stuck = new Promise<false>((resolve) => timers.push(clock.after(STUCK_LOAD_MS, () => resolve(false))));
  try {
    const isLoaded = await Promise.race([window.loadURL(url).then(() => true), stuck]);
    if (isLoaded) appLog.info(`加载页面-成功: ${url}`);
    else appLog.error(`加载页面-超时：${url}`);
    return isLoaded;
  } catch (error) {
    appLog.error(`加载页面-加载失败: ${error instanceof LoadError ? error.code : ''} - ${messageOf(error)} - ${url}`);
    return false;
  } finally {
    for (const cancel of timers) cancel();
  }
}
