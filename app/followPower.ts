/*
 * Passes the system's power changes on to the page as a status of 0 or 1, and holds off sleep
 * between locking and unlocking the screen.
 */
import { ShellMessage } from '../core/back/bridgeProtocol';
import { sendToPage } from '../core/back/pageMessages';
import { appLog, warnOf } from '../core/log';
import type { Shell } from './shell';

const POWER_CHANGES = {
  suspend: { status: 0, line: '休眠已休眠，网关断开' },
  'lock-screen': { status: 0, line: '设备屏幕锁屏' },
  resume: { status: 1, line: '休眠被唤醒' },
  'unlock-screen': { status: 1, line: '设备屏幕解锁' },
};

/** Tells the page of sleep and of the lock screen, behind which the console must go on running. */
export function followPower({ platform, mainWindow }: Shell): void {
  // Ends the present block on sleep, and is undefined while there is none.
  let allowSuspension: (() => void) | undefined;
  platform.events.on('power', (change) => {
    const { status, line } = POWER_CHANGES[change];
    appLog.info(`[system]: ${line}`);
    // A second lock without an unlock keeps the first block, whose release would otherwise be
    // lost.
    if (change === 'lock-screen')
      allowSuspension ??= platform.blockSuspension(warnOf('[system]: the computer may go to sleep:'));
    if (change === 'unlock-screen') {
      allowSuspension?.();
      allowSuspension = undefined;
    }
    sendToPage(mainWindow.data, ShellMessage.powerState, { status });
  });
}
