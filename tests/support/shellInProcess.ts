import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, onTestFinished, vi } from 'vitest';
import { createBridge } from '../../app/createBridge';
import type { ShellSetting } from '../../app/shell';
import { startShell } from '../../app/startShell';
import projectConfig from '../../config.json';
import { EncryptionAndDecryption } from '../../core/encryptionAndDecryption';
import { shutdown } from '../../core/log';
import { stopStaticResourceServer } from '../../utils/staticResourceServer/index';
import { getPageCookie } from '../../utils/staticResourceServer/pageKey';
import { FakePlatform, type FakeWindow } from './FakePlatform';
import { claimRun, makeFolder, simulate, type TestRun } from './isolatedRun';
import { ManualClock } from './ManualClock';

export const getShellLogPath = (run: TestRun, appName = 'vesko-ec') =>
  join(run.folder, 'data/Vesko/log', appName, 'logs/DefaultLog.log');

export function readShellLog(run: TestRun, appName?: string): string {
  try {
    return readFileSync(getShellLogPath(run, appName), 'utf8');
  } catch {
    return '';
  }
}

/** Prepares this process for a shell, which expects one of its own, and tidies up after it. */
export function lendProcessToShell(): void {
  for (const name of ['ORIGINAL_SYSTEM_TEMP', 'TMP', 'TEMP', 'TMPDIR']) vi.stubEnv(name, process.env[name]);
  vi.stubEnv('APP', undefined);
  EncryptionAndDecryption.getInstance().destroy();
  onTestFinished(async () => {
    await stopStaticResourceServer();
    await shutdown();
  });
}

export interface FakeShellOptions {
  argv?: string[];
  runtime?: string;
  /** Replaces records of the project's configuration. */
  config?: object;
  /** Files below the application root, by their paths. */
  files?: Record<string, string>;
  run?: TestRun;
  serviceAnswers?: boolean;
  startPageServer?: ShellSetting['startPageServer'];
  prepare?(platform: FakePlatform, run: TestRun): unknown;
}

/** Makes an empty page for every window of the configuration. */
const listPages = (config: object): Record<string, string> =>
  Object.fromEntries(
    Object.values(config).flatMap((record) => (record?.fileUrl ? [[record.fileUrl.join('/'), '<head></head>']] : [])),
  );

/** Installs a console whose pages are empty. */
export function installShell({
  runtime = 'pc',
  ...options
}: Pick<FakeShellOptions, 'runtime' | 'config' | 'files'> = {}) {
  const config = { ...projectConfig, app: { ...projectConfig.app, runtime }, ...options.config };
  const files = {
    'config.json': JSON.stringify(config),
    'app/bridge.js': '',
    ...listPages(config),
    ...options.files,
  };
  const resourcesPath = makeFolder(
    Object.fromEntries(Object.entries(files).map(([path, text]) => [`app/${path}`, text])),
  );
  return { isPackaged: true, resourcesPath, appRoot: join(resourcesPath, 'app') };
}

/** Starts the shell on a desktop in memory. */
export async function startFakeShell(options: FakeShellOptions = {}) {
  const { argv = [], runtime = 'pc', serviceAnswers = true } = options;
  const run = options.run ?? (await claimRun());
  const platform = new FakePlatform(installShell(options), run.folder);
  const clock = new ManualClock();
  const told = vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(console, 'log').mockImplementation(() => {});

  lendProcessToShell();
  if (serviceAnswers) await simulate(run);
  await options.prepare?.(platform, run);
  const origin = await startShell({ platform, clock, run, argv, startPageServer: options.startPageServer });
  onTestFinished(async () => {
    if (!platform.ended) platform.quit();
    await vi.waitUntil(() => platform.ended, { interval: 5, timeout: 15_000 });
  });

  const [splash, main] = (runtime === 'pc' ? platform.windows : [undefined, ...platform.windows]) as [
    FakeWindow,
    FakeWindow,
  ];
  return {
    run,
    platform,
    clock,
    origin,
    splash,
    main,
    /** What the operator read on the terminal. */
    terminal: () => told.mock.calls.join('\n'),
    /** Waits until the main window has been asked for this many loads. */
    loadsBegun: (count = 1) => expect.poll(() => main.loads.length).toBe(count),
  };
}

/** Gives the bridge that a page in this window would get. What it fetches it asks for with its cookie, as a page does. */
export function connectBridge(window: FakeWindow) {
  const { fetch } = globalThis;
  vi.stubGlobal('fetch', (url: string, { headers, ...options }: RequestInit = {}) => {
    const { name, value } = getPageCookie();
    return fetch(url, { ...options, headers: { cookie: `${name}=${value}`, ...headers } });
  });
  onTestFinished(() => void vi.unstubAllGlobals());
  const link = {
    send: (message: unknown) => window.events.emit('page-message', structuredClone(message), window.postMessage),
    onMessage(listener: (message: unknown) => void) {
      window.postMessage = (message) => void listener(structuredClone(message));
    },
  };
  return createBridge(link, { config: { runtime: 'pc', supportLang: ['us'] }, isMacOS: false });
}
