import { join, resolve } from 'node:path';

/** Keeps the system's temp folder in the environment, so that a child process does not nest its folder inside ours. */
export function captureOriginalSystemTempOnce(): void {
  const { env } = process;
  const ofWindows = () =>
    (env.LOCALAPPDATA && join(env.LOCALAPPDATA, 'Temp')) || env.TEMP || env.TMP || 'C:\\Windows\\Temp';
  env.ORIGINAL_SYSTEM_TEMP ||= resolve(process.platform === 'win32' ? ofWindows() : env.TMPDIR || '/tmp');
}

export function getSystemTempDir(): string {
  captureOriginalSystemTempOnce();
  return resolve(process.env.ORIGINAL_SYSTEM_TEMP ?? '');
}

export function readAppKeyFromArgv(argv: readonly string[] = process.argv): string | undefined {
  return argv.find((text) => text.startsWith('APP='))?.slice('APP='.length) ?? (process.env.APP || undefined);
}

export function sanitizeAppTempKey(name: string | undefined): string {
  const last = (name ?? '').trim().split(/[\\/]/).findLast(Boolean) ?? '';
  // biome-ignore lint/suspicious/noControlCharactersInRegex: they are what must not reach a folder name
  return ['', '.', '..'].includes(last) ? 'default' : last.replace(/[<>:"|?*\u0000-\u001f]/g, '_');
}

export function pointTempVariablesAt(folder: string): void {
  for (const name of ['TMP', 'TEMP', 'TMPDIR']) process.env[name] = folder;
}

/** Points the process and its children at the application's own temp folder. Creates nothing. */
export function applyNamespacedTempEnv(appKey: string | undefined): string | undefined {
  if (!appKey) return undefined;
  const root = join(getSystemTempDir(), sanitizeAppTempKey(appKey));
  pointTempVariablesAt(root);
  return root;
}

captureOriginalSystemTempOnce();
