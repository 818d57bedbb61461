import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { isDevelopment } from '../core/config';
import { appLog, warnOf } from '../core/log';
import { getAppRoot } from '../core/packagedPath';
import { WINDOW_BACKGROUND } from '../core/tool/windowOptions';
import { centerOnPrimary } from '../platform/centerOnPrimary';
import type { PlatformWindow } from '../platform/index';
import { getStaticResourceOrigin } from '../utils/staticResourceServer/index';
import type { Shell } from './shell';

const SPLASH_SIZE = { width: 700, height: 374 };

/** The address of one of the shell's own pages in the `static` folder. */
export function getStartupPageUrl(file: string, query?: Record<string, string>): string {
  const address = isDevelopment()
    ? pathToFileURL(join(getAppRoot(), 'static', file)).href
    : `${getStaticResourceOrigin()}/shell-static/${file}`;
  return query ? `${address}?${new URLSearchParams(query)}` : address;
}

export function createSplashWindow(shell: Shell): PlatformWindow {
  const { platform, quitting } = shell;
  const window = platform.createWindow({
    ...centerOnPrimary(platform.getDisplays(), SPLASH_SIZE.width, SPLASH_SIZE.height),
    backgroundColor: WINDOW_BACKGROUND,
    frame: false,
    transparent: true,
    alwaysOnTop: true,
    resizable: false,
  });
  // The splash is all that the operator can see of the console, so closing it closes the console. A crash closes it too.
  window.events.on('close', () => {
    if (!quitting.signal.aborted) platform.quit();
  });

  const query = getSplashQuery(shell);
  appLog.info(`是否为中性环境: ${query.isNetual}, ${query.copyright}`);
  Promise.all([window.show(), window.loadURL(getStartupPageUrl('splash.html', query))]).catch(warnOf('[splash]'));
  return window;
}

/** Has the splash page say that the service does not answer, in the main window if the splash has gone. */
export function showServiceSilence(shell: Shell): void {
  const window = shell.splashInfo.window ?? shell.mainWindow.getLiveWindow();
  const url = getStartupPageUrl('splash.html', { ...getSplashQuery(shell), serviceSilent: '1' });
  window?.loadURL(url).catch(warnOf('[splash]'));
}

/** Takes that back once the service has answered, because the splash stays until the console's page is there. */
export function endServiceSilence(shell: Shell): void {
  const splash = shell.splashInfo.window;
  if (!splash?.getURL().includes('serviceSilent')) return;
  splash.loadURL(getStartupPageUrl('splash.html', getSplashQuery(shell))).catch(warnOf('[splash]'));
}

function getSplashQuery({ app }: Shell) {
  const customAssets = join(getAppRoot(), 'VeskoCustomAssets');
  const isNeutral = existsSync(customAssets);
  return {
    version: app.version ?? '',
    brand: app.brand ?? '',
    isNetual: isNeutral ? '1' : '0',
    copyright: isNeutral ? readNeutralNotice(customAssets) : '',
  };
}

function readNeutralNotice(customAssets: string): string {
  try {
    return String(
      JSON.parse(readFileSync(join(customAssets, 'install_resource', 'install.json'), 'utf8')).copyright ?? '',
    );
  } catch {
    return '';
  }
}
