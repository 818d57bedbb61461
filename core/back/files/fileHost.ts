import type { Worker } from 'node:worker_threads';
import type { Clock } from '../../../platform/clock';
import type { FileDialogOptions, Platform, PlatformWindow } from '../../../platform/index';

/** What the file requests need of the shell around them. */
export interface FileHost {
  platform: Platform;
  clock: Clock;
  /** The main window of the application. Fails when there is none any more. */
  getMainWindow(): PlatformWindow;
  /** The thread that tests upgrade packages. Without it they are tested here. */
  getWorker?(): Worker | undefined;
  /** The addresses of the device service of this run. */
  service: { https: string; http: string };
}

/** The window that a dialog belongs to: the one with the focus when the request arrived. */
export async function findFocusedWindow({ platform }: Pick<FileHost, 'platform'>): Promise<PlatformWindow | undefined> {
  const windows = platform.getAllWindows();
  const states = await Promise.all(windows.map((window) => window.getState().catch(() => undefined)));
  return windows.find((_, index) => states[index]?.isFocused);
}

export const askForFiles = async (host: FileHost, options: FileDialogOptions): Promise<string[]> =>
  host.platform.dialogs.showOpenDialog(options, await findFocusedWindow(host));

export const askForTarget = async (host: FileHost, options: FileDialogOptions): Promise<string | undefined> =>
  host.platform.dialogs.showSaveDialog(options, await findFocusedWindow(host));
