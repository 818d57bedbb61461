/** How the windows are shown: on the display, in an unseen browser for developers and tests, or as tabs of any browser. */
export function chooseHost(isDevelopment: boolean, { platform, env } = process): 'display' | 'unseen' | 'tabs' {
  if (env.VESKO_HEADLESS === '1') return 'unseen';
  if (platform !== 'linux' || env.DISPLAY || env.WAYLAND_DISPLAY) return 'display';
  return isDevelopment ? 'unseen' : 'tabs';
}
