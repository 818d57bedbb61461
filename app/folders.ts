import { accessSync, constants, existsSync, mkdirSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { FILE_TEMPORARY_TINTAFLUX_DIRECTORY, FILE_TEMPORARY_VESKO_DIRECTORY } from '../core/config';
import * as core from '../core/index';
import { appLog, warnOf } from '../core/log';
import { getStore, openStore } from '../core/store';
import { getUserDataPath } from '../core/userDataPath';
import { configureNamespacedAppTemp, getAppTempSubdir, getChromiumDiskCacheDir } from '../utils/cleanStaleTempFiles';
import type { Shell, ShellSetting } from './shell';

const DEFAULT_APP_NAME = 'vesko-console';
const DEFAULT_PRODUCT_NAME = 'Vesko';

const STAGING_FOLDERS: Record<string, string> = {
  skelda: FILE_TEMPORARY_VESKO_DIRECTORY,
  skeldapro: FILE_TEMPORARY_VESKO_DIRECTORY,
  orlan: FILE_TEMPORARY_TINTAFLUX_DIRECTORY,
  orlanpro: FILE_TEMPORARY_TINTAFLUX_DIRECTORY,
};

export interface AppFolders {
  userDataPath: string;
  crashDumpsPath: string;
  /** Absent when the application has no temp folder of its own. */
  diskCachePath?: string;
}

function getMachineDataRoot(): string {
  if (process.platform === 'win32') return process.env.ALLUSERSPROFILE || 'C:\\ProgramData';
  return process.platform === 'darwin' ? '/Users/Shared' : '/usr/local/var';
}

function mayWrite(folder: string): boolean {
  if (!existsSync(folder)) return folder !== dirname(folder) && mayWrite(dirname(folder));
  try {
    accessSync(folder, constants.W_OK);
    return true;
  } catch {
    return false;
  }
}

/** The shared data root and the default export folder. A user who may not write the machine's gets their own. */
function chooseDataFolders({ run, platform }: ShellSetting): { dataPath: string; exportDefaultPath: string } {
  const dataPath = getMachineDataRoot();
  if (!run.folder && mayWrite(dataPath)) {
    return { dataPath, exportDefaultPath: process.platform === 'win32' ? 'C:\\Users\\Default\\Documents\\' : dataPath };
  }
  return {
    dataPath: run.folder ? join(run.folder, 'data') : join(platform.getPath('home'), '.local', 'share'),
    exportDefaultPath: platform.getPath('documents'),
  };
}

/** Where the shell logs until it knows its product and application. */
export const getBootstrapLogPath = (setting: ShellSetting) =>
  join(chooseDataFolders(setting).dataPath, 'bootstrap', 'log', DEFAULT_APP_NAME, 'logs');

function getBasePath({ platform: { installation }, app }: Shell): string {
  const { productName = DEFAULT_PRODUCT_NAME, brand = '' } = app;
  if (installation.isPackaged && process.platform !== 'darwin') return dirname(dirname(installation.resourcesPath));
  if (process.platform === 'win32') return join(process.env.ProgramFiles ?? '', brand, productName);
  return `/Library/Application Support/${productName}`;
}

/** Fixes every folder of the application, moves the log into its own and opens the store. */
export function handleGlobalVar(shell: Shell): AppFolders {
  const { platform, app, runtimeAppName } = shell;
  const dataFolders = chooseDataFolders(shell);
  const logRoot = join(dataFolders.dataPath, app.productName ?? DEFAULT_PRODUCT_NAME, 'log', runtimeAppName);
  core.init(join(logRoot, 'logs'));
  const diskCachePath = bindTempFolder(runtimeAppName);

  const userDataPath = getUserDataPath(platform.getPath('appData'), runtimeAppName);
  appLog.info('will-finish-lauching whenReady data path', runtimeAppName, userDataPath);
  openStore(userDataPath);
  getStore().set({ basePath: getBasePath(shell), ...dataFolders });

  // The staging folders are paths of Windows, which is what the hardware consoles run.
  const stagingFolder = STAGING_FOLDERS[app.runtime ?? ''];
  if (stagingFolder && process.platform === 'win32') mkdirSync(stagingFolder, { recursive: true });

  return { userDataPath, crashDumpsPath: join(logRoot, 'crash'), diskCachePath };
}

function bindTempFolder(appName: string): string | undefined {
  try {
    const root = configureNamespacedAppTemp(appName);
    const subfolders = `upgrade=${getAppTempSubdir('upgrade')}, plugIn=${getAppTempSubdir('plugIn')}`;
    appLog.info(
      `[temp] root=${root}, APP=${appName}, TMP=${process.env.TEMP}, ${subfolders}, disk-cache=${getChromiumDiskCacheDir()}`,
    );
    return getChromiumDiskCacheDir();
  } catch (error) {
    warnOf('[temp] the application has no temp folder of its own:')(error);
    return undefined;
  }
}
