/*
 * Asks over and over which other applications run and sends the page of the key screen the answer.
 * Any other application returns at once and starts no loop.
 */
import { CONSOLE_MAIN_APP, SOFTWARE_VECKEYBOARD } from '../core/appConstants';
import { ShellMessage } from '../core/back/bridgeProtocol';
import { sendToPage } from '../core/back/pageMessages';
import { warnOf } from '../core/log';
import { findOtherApplications } from '../core/userDataPath';
import type { Shell } from './shell';

const ASKING_INTERVAL_MS = 2000;

/** Tells the key screen whether the console is running, which is an application by itself and carries out its keys. */
export function followConsole({ platform, clock, mainWindow, runtimeAppName, quitting }: Shell): void {
  if (runtimeAppName !== SOFTWARE_VECKEYBOARD) return;
  async function tell(): Promise<void> {
    const others = await findOtherApplications(platform.getPath('appData'), runtimeAppName, platform.isInstanceRunning);
    const isRunning = others.some((name) => CONSOLE_MAIN_APP.includes(name));
    sendToPage(mainWindow.data, ShellMessage.consoleState, { isRunning });
  }
  // The next round is set only after this one has ended, so slow answers never overlap. A failed
  // one is logged and the loop goes on, until a quit has begun.
  async function repeat(): Promise<void> {
    await tell().catch(warnOf('[system]: it is not known whether the console is running:'));
    if (!quitting.signal.aborted) clock.after(ASKING_INTERVAL_MS, repeat, { background: true });
  }
  void repeat();
}
