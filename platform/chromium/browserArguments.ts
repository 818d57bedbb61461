import { join } from 'node:path';
import type { PageHostOptions } from '../index';

/** The pages of the address bar's suggestions would load in front of our own, for each window anew. */
const ADDRESS_BAR_PAGES = ['WebUIOmniboxPopup', 'WebUIOmniboxAimPopup', 'WebUIOmniboxFullPopup'];
const UNWANTED_FEATURES = [
  ...['Translate', 'MediaRouter', 'OptimizationHints', 'BackForwardCache', 'OverscrollHistoryNavigation'],
  ...ADDRESS_BAR_PAGES,
].join(',');

const WANTED_FEATURES = [
  // Frames with foreign code would share one process. One that uses up the memory would end all others.
  'IsolateSandboxedIframes:grouping/per-document',
  // The key to the pages would go to all ports of this computer.
  'EnablePortBoundCookies',
].join(',');

/** Where the browser keeps what the pages of an application store. */
export const getProfilePath = (userDataPath: string) => join(userDataPath, 'pages');

/** Arguments of every launch: the first, and those that only hand it the request for a window. */
export const getProfileArguments = ({ userDataPath }: PageHostOptions) => [
  `--user-data-dir=${getProfilePath(userDataPath)}`,
  // Hides the bars that warn of unusual switches.
  '--test-type',
  '--no-first-run',
  // The browser refuses to run as root with its sandbox.
  ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
];

export function getBrowserArguments(options: PageHostOptions, headless: boolean): string[] {
  const { diskCache, debuggingPort } = options;
  return [
    ...getProfileArguments(options),
    // No other program can reach a pipe, and the browser ends by itself when the shell is killed.
    '--remote-debugging-pipe',
    '--no-startup-window',
    // A new window is seen for a moment before it gets its place; it should not cover the desktop then.
    '--window-size=400,200',

    // The pages keep their full speed behind other windows, because a show goes on there.
    '--disable-background-timer-throttling',
    '--disable-backgrounding-occluded-windows',
    '--disable-renderer-backgrounding',
    '--disable-ipc-flooding-protection',
    `--enable-features=${WANTED_FEATURES}`,
    // The shell notes from which line a page logs. To find that later, the browser would read its whole script again.
    '--js-flags=--no-enable-lazy-source-positions',
    '--autoplay-policy=no-user-gesture-required',
    '--disable-gpu-sandbox',
    '--enable-unsafe-swiftshader',

    // Nothing of a web browser may interrupt the operator or call out.
    '--no-default-browser-check',
    '--hide-crash-restore-bubble',
    '--disable-background-networking',
    '--disable-component-update',
    '--disable-default-apps',
    '--disable-extensions',
    '--disable-sync',
    '--disable-pinch',
    `--disable-features=${UNWANTED_FEATURES}`,
    '--password-store=basic',
    '--use-mock-keychain',

    ...(diskCache ? [`--disk-cache-dir=${diskCache.path}`] : []),
    `--disk-cache-size=${diskCache?.sizeBytes ?? 1}`,
    ...(debuggingPort
      ? [
          `--remote-debugging-port=${debuggingPort}`,
          `--remote-allow-origins=http://127.0.0.1:${debuggingPort},http://localhost:${debuggingPort}`,
        ]
      : []),
    ...(headless ? ['--headless=new', '--screen-info={1920x1080}', '--disable-dev-shm-usage'] : []),
  ];
}
