import { join } from 'node:path';
import type { Preload, WindowOptions } from '../../platform/index';
import type { WindowOptionsRecord } from '../packagedConfig';
import { getAppRoot } from '../packagedPath';

export const WINDOW_BACKGROUND = '#1b202b';

/** The options of any window that shows a console page. Of the shell, the page gets the bridge and nothing else. */
export function initWindowOptions(record: WindowOptionsRecord, bridge: Preload): WindowOptions {
  return {
    ...record,
    icon: join(getAppRoot(), 'static', 'icon.ico'),
    backgroundColor: WINDOW_BACKGROUND,
    preload: bridge,
  };
}
