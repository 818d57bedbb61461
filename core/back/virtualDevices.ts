import type { ChildProcess } from 'node:child_process';
import { once } from 'node:events';
import { readFile } from 'node:fs/promises';
import { join, relative } from 'node:path';
import type { Clock } from '../../platform/clock';
import { followServerProcess, isShutdownStarted, waitForServersToEnd } from '../../utils/virtualDeviceProcesses';
import { isCorvaleDevice } from '../config';
import { appLog, messageOf } from '../log';
import { isRecord } from '../packagedConfig';
import { getStore } from '../store';
import type { SystemTools } from '../systemTools';
import { isInside } from '../tool/isInside';
import { isThere } from '../tool/isThere';
import {
  buildConnectUrl,
  getLaunchedVirtualDevices,
  type LaunchedDevice,
  mergeRendererVirtualDevices,
  registerLaunchedVirtualDevice,
} from '../virtualDeviceRegistry';
import { ShellCode } from './shellResult';

/** What a page gives the server of a new device. The server also gets the fields that the shell does not know. */
export interface LaunchParams extends LaunchedDevice {
  /** Where the server keeps its data, below the folder that all programs of this machine share. */
  dataPathPrefix: string;
  [name: string]: unknown;
}

interface ModelTable {
  devices?: { modelId: number; dir: string }[];
  [name: string]: unknown;
}

interface ConfigRequest {
  filePath?: string;
  isJson?: boolean;
  modelId?: number | string | null;
}

/** The two programs that play devices, each in the folder of its name beside the console. */
const SERVERS = {
  bxserver: { program: 'bxserver', flag: '--args', toConfigFile: (model: string) => join(model, `${model}.json`) },
  VeskoServer: {
    program: 'veskoserver',
    flag: '-s',
    toConfigFile: (model: string) => join('config', model, `${model}.json`),
  },
};

type ServerFolder = keyof typeof SERVERS;

const chooseServer = (modelId: unknown): ServerFolder => (isCorvaleDevice(modelId) ? 'VeskoServer' : 'bxserver');

/** Starts the programs that play devices on this computer, and reads which models they can play. */
export function createVirtualDeviceRequests(tools: SystemTools, clock: Clock) {
  return {
    async executeServerProgram({ params }: { params: LaunchParams }): Promise<{ code: ShellCode }> {
      const { modelId, sn } = params;
      const folder = chooseServer(modelId);
      const table = await readConfigJson({ isJson: true, modelId });
      if (table.code !== ShellCode.success) {
        appLog.error(`[虚拟设备启动] device.json 读取失败, modelId=${modelId}, code=${table.code}`);
        return { code: ShellCode.checkFailedOrNoProgram };
      }
      const dir = listDevices(table.data).find((entry) => entry.modelId === modelId)?.dir;
      if (!dir) {
        appLog.error(`[虚拟设备启动] 启动路径为空, modelId=${modelId}`);
        return { code: ShellCode.checkFailedOrNoProgram };
      }

      const cwd = join(getBasePath(), folder, 'exec', dir);
      const { program, flag } = SERVERS[folder];
      const launched = { ...params, dataPathPrefix: findInside(getStore().get('dataPath'), params.dataPathPrefix) };
      const args = [flag, JSON.stringify(launched)];
      // The device may just have been shut down. Its server is then still saving the show that the new one is to load.
      await waitForServersToEnd(clock, String(sn));
      // If the console has been quit meanwhile, nobody would end the new one.
      if (isShutdownStarted()) return { code: ShellCode.checkFailedOrNoProgram };
      const facts = `modelId=${modelId}, serverDirName=${folder}, serverPath=${cwd}, params=${args[1]}`;
      appLog.info(`[虚拟设备启动] 提交启动, ${facts}, launchCommand=${program} ${args.join(' ')}`);
      try {
        const path = join(cwd, tools.system === 'win32' ? `${program}.exe` : program);
        const child = tools.spawn(path, args, { cwd, stdio: 'ignore', windowsHide: true });
        logEnd(child, launched);
        followServerProcess(child, String(sn));
        await once(child, 'spawn');
        register({ ...params, childPid: child.pid, executableName: program, serverDirName: folder });
        appLog.info(`[虚拟设备启动] 提交成功, sn=${sn}, modelId=${modelId}, serverDirName=${folder}, pid=${child.pid}`);
        return { code: ShellCode.success };
      } catch (error) {
        appLog.error(`[虚拟设备启动] 同步异常, error=${messageOf(error)}`);
        return { code: ShellCode.checkFailedOrNoProgram };
      }
    },

    readConfigJson,

    /** Notes which virtual devices the page knows to be online. */
    sendVirtualDevices(devices: unknown): void {
      const count = Array.isArray(devices) ? devices.length : 0;
      appLog.info(`当前在线虚拟设备列表，数量: ${count}，数据: ${JSON.stringify(devices)}`);
      try {
        mergeRendererVirtualDevices(devices);
        keepVirtualDevices();
      } catch (error) {
        appLog.error(`[虚拟设备同步]合并异常, error=${messageOf(error)}`);
      }
    },
  };
}

/** Notes a server that was just started. A failure is only logged, because the server runs all the same. */
function register(device: LaunchedDevice): void {
  try {
    registerLaunchedVirtualDevice({ ...device, connectUrl: buildConnectUrl(device) });
    keepVirtualDevices();
  } catch (error) {
    appLog.error(`[虚拟设备登记]异常, error=${messageOf(error)}`);
  }
}

/** Keeps the list of virtual devices on the disk. After a crash the next shell finds there what still runs. */
export const keepVirtualDevices = () => getStore().set({ devices: getLaunchedVirtualDevices() });

/** Takes over the devices of a shell that did not come to close them, so that they end with this one. */
export function takeOverVirtualDevices(): void {
  const kept = getStore().get('devices');
  if (Array.isArray(kept) && kept.length > 0) mergeRendererVirtualDevices(kept);
}

function logEnd(child: ChildProcess, { sn, modelId }: LaunchParams): void {
  child.once('exit', (code, signal) => {
    const facts = `sn=${sn}, modelId=${modelId}`;
    const end = `${facts}, code=${code}, signal=${signal}`;
    if (isShutdownStarted()) appLog.info(`[虚拟设备启动] 进程已随退出清理结束, ${end}`);
    else if (code !== 0) appLog.error(`[虚拟设备启动] exec 失败, ${end}`);
    else appLog.info(`[虚拟设备启动] 进程退出, ${facts}`);
  });
}

function getBasePath(): string {
  return getStore().get('basePath') ?? '';
}

/** A path below the folder. Fails for a path that leads out of it, however the page spells that. */
function findInside(folder = '', path: string): string {
  const found = join(folder, path.replaceAll('\\', '/'));
  if (relative(folder, found) !== '' && !isInside(folder, found)) throw new Error(`${path} leads out of ${folder}.`);
  return found;
}

/** Reads what a server can play: a table of models, or the configuration file of one model as text. */
async function readConfigJson({ filePath = '', isJson = false, modelId }: ConfigRequest = {}) {
  const segments = filePath.split(/[\\/]+/).filter(Boolean);
  const model = String(modelId ?? '') || (segments[segments.lastIndexOf('config') + 1 || segments.length] ?? '');
  const folder = model ? chooseServer(model) : 'VeskoServer';
  let path = '';
  try {
    if (isJson) {
      path = join(folder, 'device.json');
      return { code: ShellCode.success as const, data: await (model ? requireTable(folder) : readBothTables()) };
    }
    path = model ? join(folder, SERVERS[folder].toConfigFile(model)) : segments.join('/');
    return { code: ShellCode.success as const, data: await readFile(findInside(getBasePath(), path), 'utf8') };
  } catch (error) {
    const facts = `modelId: ${model}, serverDirName: ${folder}, absolutePath: ${join(getBasePath(), path)}`;
    appLog.error(`读取配置文件错误, ${facts}, 失败信息：${messageOf(error)}`);
    return { code: ShellCode.unreadable as const, data: null };
  }
}

const getTablePath = (folder: ServerFolder) => join(getBasePath(), folder, 'device.json');

async function readTable(folder: ServerFolder): Promise<ModelTable | undefined> {
  const path = getTablePath(folder);
  if (!(await isThere(path))) return undefined;
  const table: unknown = JSON.parse(await readFile(path, 'utf8'));
  if (!isRecord(table)) throw new Error(`${path} holds no table.`);
  return table;
}

async function requireTable(folder: ServerFolder): Promise<ModelTable> {
  const table = await readTable(folder);
  if (!table) throw new Error(`ENOENT: ${getTablePath(folder)}`);
  return table;
}

async function readBothTables(): Promise<ModelTable> {
  const table = mergeDeviceJsonConfigs(await readTable('bxserver'), await readTable('VeskoServer'));
  if (!table) throw new Error('ENOENT: bxserver/device.json and VeskoServer/device.json');
  return table;
}

const listDevices = (table: unknown) => {
  const devices = isRecord(table) ? table.devices : undefined;
  return Array.isArray(devices) ? (devices as NonNullable<ModelTable['devices']>) : [];
};

/** A model that both servers can play is played by the first. */
export function mergeDeviceJsonConfigs(first?: ModelTable, second?: ModelTable): ModelTable | undefined {
  if (!first || !second) return first ?? second;
  const devices = listDevices(first);
  const isNew = ({ modelId }: { modelId: number }) => !devices.some((known) => known.modelId === modelId);
  return { ...first, devices: [...devices, ...listDevices(second).filter(isNew)] };
}
