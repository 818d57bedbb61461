import { isDevelopment } from '../core/config';
import { readRunProfile } from '../core/runProfile';
import { getWellKnownFolder } from '../platform/wellKnownFolders';
import { readDebuggingConfig } from '../utils/debuggingConfig';

/** How the windows are shown: on the display, in an unseen browser for developers and tests, or as tabs of any browser. */
export type HostKind = 'display' | 'unseen' | 'tabs';

/** Gives developers the unseen browser where there is no display, since nobody can attach to the pages of tabs. */
export async function chooseHost({ platform, env } = process): Promise<HostKind> {
  if (env.VESKO_HEADLESS === '1') return 'unseen';
  if (platform !== 'linux' || env.DISPLAY || env.WAYLAND_DISPLAY) return 'display';
  const desktop = getWellKnownFolder('desktop', readRunProfile(env.VESKO_RUN).folder);
  const debugging = await readDebuggingConfig(desktop);
  return isDevelopment() || (debugging.success && debugging.config.turnOn) ? 'unseen' : 'tabs';
}
