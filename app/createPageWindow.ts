import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { SOFTWARE_ECT } from '../core/appConstants';
import { DEV_SERVER_ORIGIN, isDevelopment } from '../core/config';
import { appLog } from '../core/log';
import type { AppRecord, WindowOptionsRecord } from '../core/packagedConfig';
import { getResourcesPath } from '../core/packagedPath';
import { getServiceAddresses } from '../core/runProfile';
import { initWindowOptions } from '../core/tool/windowOptions';
import { centerOnPrimary } from '../platform/centerOnPrimary';
import type { PlatformWindow, Preload } from '../platform/index';
import { type Placement, reviseBounds } from '../utils/reviseBounds';
import { getStaticResourceOrigin } from '../utils/staticResourceServer/index';
import type { BridgeStart } from './createBridge';
import type { Shell } from './shell';
import { getStartupPageUrl } from './splashWindow';

const configDefault = { isDesktopShell: true, isVexhub: true, ...getServiceAddresses(19998) };

/** The window's place on the displays as they are now. The record's own size wins over the display's. */
export function getBoundsInfo({ platform, isConsoleRuntime }: Shell, record: WindowOptionsRecord): Placement {
  const displays = platform.getDisplays();
  appLog.info(`[所有屏幕] all displays: ${JSON.stringify(displays)}`);
  const placement = reviseBounds(displays, record, isConsoleRuntime);
  return { ...placement, width: record.width ?? placement.width, height: record.height ?? placement.height };
}

/**
 * Whether a window has a display of the hardware console to itself. It is then in full screen, because one touch on a
 * title bar could close the console. The calibration keeps its title bar: it cannot be closed in any other way.
 */
export const fillsDisplay = ({ isConsoleRuntime, runtimeAppName }: Shell, { max, width }: WindowOptionsRecord) =>
  isConsoleRuntime && runtimeAppName !== SOFTWARE_ECT && (max === true || !width);

/** A hidden, placed window whose pages get the bridge. */
export function createPageWindow(shell: Shell, record: WindowOptionsRecord) {
  const { boundsStep, ...bounds } = getBoundsInfo(shell, record);
  appLog.info(`[initWindowOptions] ${record.name}: ${JSON.stringify({ ...record, ...bounds, boundsStep })}`);
  const fullscreen = fillsDisplay(shell, record);
  return { window: createBridgedWindow(shell, { fullscreen, ...record, ...bounds }), boundsStep };
}

/** A hidden window beside the main one, in the middle of the primary display unless its record says otherwise. */
export function createChildWindow(shell: Shell, record: WindowOptionsRecord, devOrigin?: string): PlatformWindow {
  const { width, height } = record;
  const place = width && height ? centerOnPrimary(shell.platform.getDisplays(), width, height) : {};
  return createBridgedWindow(shell, { ...place, ...record }, devOrigin);
}

function createBridgedWindow(shell: Shell, record: WindowOptionsRecord, devOrigin?: string): PlatformWindow {
  const window = shell.platform.createWindow({
    ...initWindowOptions(record, createBridgePreload(shell, devOrigin)),
    // The development server has no such page.
    emptyPage: isDevelopment() ? undefined : getStartupPageUrl('empty.html'),
  });
  shell.services.serveBridge(window);
  return window;
}

/** The files beside the bridge, by their paths. They are read with the first window, since a disk may be slow later. */
const besideBridge = new Map<string, string>();

function readBesideBridge(name: string, isRequired = true): string {
  const path = join(getResourcesPath(), 'app', 'app', name);
  const text = besideBridge.get(path) ?? (isRequired || existsSync(path) ? readFileSync(path, 'utf8') : '');
  besideBridge.set(path, text);
  return text;
}

/** A page cannot wait for the shell before its scripts run, so the configuration travels with the bridge's code. */
function createBridgePreload({ app, platform }: Shell, devOrigin = DEV_SERVER_ORIGIN): Preload {
  const readPlainAppRecord = (): AppRecord | undefined => {
    try {
      return JSON.parse(readBesideBridge('config.json', false)).app;
    } catch {
      return undefined;
    }
  };
  const start: BridgeStart = {
    config: { ...configDefault, ...readPlainAppRecord(), ...app, isTab: platform.tabs !== undefined },
    isMacOS: process.platform === 'darwin',
  };
  return {
    origin: isDevelopment() ? devOrigin : getStaticResourceOrigin(),
    source: `const start = ${JSON.stringify(start)};\n${readBesideBridge('bridge.js')}`,
  };
}
