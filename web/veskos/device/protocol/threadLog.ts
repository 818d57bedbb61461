import { isDesktopShell, logHost } from '../../../common/logging/logHost';
import { listPageLogSettings, setPageLogSettings } from '../../../common/logging/readLogConfig';
import type { ShellLogLines, ThreadLogSetting } from './socketMessages';

/** Gives what the page tells its threads about the log, or nothing where no shell keeps one. */
export const readThreadLogSetting = (): ThreadLogSetting | undefined =>
  isDesktopShell() ? { config: listPageLogSettings() } : undefined;

/**
 * Lets the loggers of this thread write to the shell's log. Only pages have the shell's bridge, so the lines go to the
 * page server, past the page. What that does not take, as during development, goes over the page after all.
 */
export function openThreadLog({ config }: ThreadLogSetting, sendOverPage: (lines: ShellLogLines) => void): void {
  setPageLogSettings(config);
  logHost.desktopBridge = {
    config: { isDesktopShell: true },
    async setLog({ level }, text) {
      const request = { method: 'POST', headers: { 'x-log-level': level }, body: text };
      const reply = await fetch('/shell-log', request).catch(() => undefined);
      if (reply?.status !== 204) sendOverPage({ level, text });
    },
  };
}
