import { accessSync, constants, existsSync, mkdirSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { getVeskoOrTintafluxDir } from '../core/back/files/smartScreenFolders';
import * as core from '../core/index';
import { appLog, warnOf } from '../core/log';
import { getStore, openStore } from '../core/store';
import { getUserDataPath } from '../core/userDataPath';
import { configureNamespacedAppTemp, getAppTempSubdir, getChromiumDiskCacheDir } from '../utils/cleanStaleTempFiles';
import type { Shell, ShellSetting } from './shell';

const DEFAULT_APP_NAME = 'vesko-console';
const DEFAULT_PRODUCT_NAME = 'Vesko';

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

/**
 * The shared data root and the default export folder. Where another user of the machine has made the product's folder,
 * or only an administrator may, each user gets a data root of their own.
 */
function chooseDataFolders(
  { run, platform }: ShellSetting,
  productName = DEFAULT_PRODUCT_NAME,
): { dataPath: string; exportDefaultPath: string } {
  const dataPath = getMachineDataRoot();
  if (!run.folder && mayWrite(join(dataPath, productName))) {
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

/** The folder with the programs that play devices. Where none are installed, it is that of their stand-ins. */
function getBasePath(shell: Shell): string {
  const installed = getInstalledBasePath(shell);
  const standIns = process.env.VESKO_STAND_INS;
  const isInstalled = ['bxserver', 'VeskoServer'].some((name) => existsSync(join(installed, name, 'device.json')));
  return isInstalled || !standIns ? installed : join(standIns, 'deviceServers');
}

function getInstalledBasePath({ platform: { installation }, app }: Shell): string {
  const { productName = DEFAULT_PRODUCT_NAME, brand = '' } = app;
  if (installation.isPackaged && process.platform !== 'darwin') return dirname(dirname(installation.resourcesPath));
  if (process.platform === 'win32') return join(process.env.ProgramFiles ?? '', brand, productName);
  return `/Library/Application Support/${productName}`;
}

/** Fixes every folder of the application, moves the log into its own and opens the store. */
export function handleGlobalVar(shell: Shell): AppFolders {
  const { platform, app, runtimeAppName } = shell;
  const productName = app.productName ?? DEFAULT_PRODUCT_NAME;
  const dataFolders = chooseDataFolders(shell, productName);
  const logRoot = join(dataFolders.dataPath, productName, 'log', runtimeAppName);
  core.init(join(logRoot, 'logs'));
  const diskCachePath = bindTempFolder(runtimeAppName);

  const userDataPath = getUserDataPath(platform.getPath('appData'), runtimeAppName);
  appLog.info('will-finish-lauching whenReady data path', runtimeAppName, userDataPath);
  openStore(userDataPath);
  getStore().set({ basePath: getBasePath(shell), ...dataFolders });

  makeStagingFolder(app.runtime);

  return { userDataPath, crashDumpsPath: join(logRoot, 'crash'), diskCachePath };
}

/** Where documents for the smart screen of a hardware console wait to be converted. */
function makeStagingFolder(runtime: string | undefined): void {
  const { outputTempDir } = getVeskoOrTintafluxDir(runtime);
  try {
    if (outputTempDir) mkdirSync(outputTempDir, { recursive: true });
  } catch (error) {
    warnOf('[app] no documents can be converted for the smart screen:')(error);
  }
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
