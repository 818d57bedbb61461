import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { DEV_SERVER_ORIGIN, isDevelopment } from '../core/config';
import { appLog } from '../core/log';
import type { AppRecord, WindowOptionsRecord } from '../core/packagedConfig';
import { getServiceAddresses } from '../core/runProfile';
import { initWindowOptions } from '../core/tool/windowOptions';
import type { Preload } from '../platform/index';
import { getResourcesPath } from '../utils/packagedPath';
import { type Placement, reviseBounds } from '../utils/reviseBounds';
import { getStaticResourceOrigin } from '../utils/staticResourceServer/index';
import type { BridgeStart } from './createBridge';
import type { Shell } from './shell';

const configDefault = { isDesktopShell: true, isVexhub: true, ...getServiceAddresses(19998) };

/** The window's place on the displays as they are now. The record's own size wins over the display's. */
export function getBoundsInfo({ platform, isConsoleRuntime }: Shell, record: WindowOptionsRecord): Placement {
  const displays = platform.getDisplays();
  appLog.info(`[所有屏幕] all displays: ${JSON.stringify(displays)}`);
  const placement = reviseBounds(displays, record, isConsoleRuntime);
  return { ...placement, width: record.width ?? placement.width, height: record.height ?? placement.height };
}

/** A hidden, placed window whose pages get the bridge. */
export function createPageWindow(shell: Shell, record: WindowOptionsRecord) {
  const { boundsStep, ...bounds } = getBoundsInfo(shell, record);
  const options = initWindowOptions({ ...record, ...bounds }, createBridgePreload(shell));
  appLog.info(`[initWindowOptions] ${record.name}: ${JSON.stringify({ ...options, boundsStep, preload: undefined })}`);

  const window = shell.platform.createWindow(options);
  shell.services.serveBridge(window);
  return { window, boundsStep };
}

/** A page cannot wait for the shell before its scripts run, so the configuration travels with the bridge's code. */
function createBridgePreload({ app }: Shell): Preload {
  const readBesideBridge = (file: string) => readFileSync(join(getResourcesPath(), 'app', 'app', file), 'utf8');
  const readPlainAppRecord = (): AppRecord | undefined => {
    try {
      return JSON.parse(readBesideBridge('config.json')).app;
    } catch {
      return undefined;
    }
  };
  const start: BridgeStart = {
    config: { ...configDefault, ...readPlainAppRecord(), ...app },
    isMacOS: process.platform === 'darwin',
  };
  return {
    origin: isDevelopment() ? DEV_SERVER_ORIGIN : getStaticResourceOrigin(),
    source: `const start = ${JSON.stringify(start)};\n${readBesideBridge('bridge.js')}`,
  };
}
