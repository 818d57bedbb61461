import type { ChildProcess } from 'node:child_process';
import { once } from 'node:events';
import { normalize } from 'node:path';
import { type ConsoleMonitor, ConsoleMonitorController } from '../../utils/consoleMonitorController';
import { resolveWindowsPowerShellPath } from '../../utils/windowsPowerShell';
import { appLog, messageOf } from '../log';
import { getExecutablePath } from '../packagedPath';
import type { SystemTools } from '../systemTools';
import { ShellCode } from './shellResult';

const LITE_KEY = 'HKEY_CLASSES_ROOT\\lite\\shell\\open\\command';
const VIDEO_STATION_SERVICE = 'Vuvor Ozezora';

export interface LocalToolsHost {
  tools: SystemTools;
  createMonitor(): Promise<ConsoleMonitor>;
}

/** Starts the maker's other programs on this machine. They are not followed after their start. */
export function createLocalToolRequests({ tools, createMonitor }: LocalToolsHost) {
  const monitor = new ConsoleMonitorController({ tools, createMonitor });

  /** Starts a program and fails when it is missing. The system tells of that only by an event, after the call. */
  async function start(program: string, argument: unknown, complaint: string): Promise<void> {
    const tell = (data: unknown) => appLog.error(complaint, JSON.stringify(data));
    let child: ChildProcess;
    try {
      child = tools.spawn(program, [String(argument)], { detached: true, stdio: ['ignore', 'ignore', 'pipe'] });
      child.on('error', (error) => tell({ message: error.message }));
      child.stderr?.on('data', (data) => tell(String(data)));
      await once(child, 'spawn');
    } catch (error) {
      tell({ message: messageOf(error) });
      throw error;
    }
    child.unref();
  }

  return {
    /** Starts the maker's tool for small devices, which is the program that Windows opens its addresses with. */
    async executeJorvikLiteProgram(language: unknown) {
      const failure = { code: ShellCode.checkFailedOrNoProgram };
      const { status, stdout, stderr, error } = await tools.run('reg', ['query', LITE_KEY, '/ve']);
      if (status !== 0) {
        appLog.error(`读取Jorvik Lite注册表出错：${error}`);
        return failure;
      }
      if (stderr) appLog.warn(`读取Jorvik Lite注册表警告信息：${stderr}`);
      appLog.info('打开Jorvik Lite多语言：', language);
      const command = /REG_SZ\s+(.*)/.exec(stdout)?.[1]?.trim() ?? '';
      const path = command.split('"')[1];
      if (!path) {
        appLog.info('打开Jorvik Lite：未找到lite路径');
        return failure;
      }
      appLog.info(`打开Jorvik Lite：lite路径${JSON.stringify(command)};多语言：${language}`);
      return start(path, language, '打开Jorvik Lite错误').then(
        () => undefined,
        () => failure,
      );
    },

    async excuteJorvikTestToolProgram(argument: unknown): Promise<{ testToolPath: string } | { error: string }> {
      const testToolPath = normalize(getExecutablePath('testtool/TestTool.exe'));
      appLog.error(`Jorvik测试工具-url${testToolPath}`);
      return start(testToolPath, argument, '打开Jorvik测试工具出错').then(
        () => ({ testToolPath }),
        (error) => ({ error: messageOf(error) }),
      );
    },

    async handleVideoStationRestart(): Promise<void> {
      appLog.info('重启vuvor ozezora服务');
      const command = `Restart-Service -Name '${VIDEO_STATION_SERVICE}' -Force`;
      const args = ['-NoProfile', '-NonInteractive', '-Command', command];
      const { status, stderr, error } = await tools.run(await resolveWindowsPowerShellPath(tools), args);
      if (status === 0 && !stderr) appLog.info('重启vuvor ozezora服务成功');
      else appLog.error(`重启vuvor ozezora服务失败：${status}_${stderr}_${error}`);
    },

    handleStartConsoleMonitor: () => monitor.handleStartConsoleMonitor(),
    handleGetConsoleMonitorInfo: () => monitor.handleGetConsoleMonitorInfo(),
    handleCloseConsoleMonitor: () => monitor.handleCloseConsoleMonitor(),
  };
}

/** The lines of the process list whose program has exactly this name, or nothing when the list cannot be read. */
export async function viewProcessMessage(name: string, tools: SystemTools): Promise<string[] | undefined> {
  const isWindows = tools.system === 'win32';
  const { status, stdout, error } = await (isWindows ? tools.run('tasklist', []) : tools.run('ps', ['aux']));
  if (status !== 0) {
    console.error(error);
    return undefined;
  }
  // On macOS and Linux ten other columns stand before the program.
  const column = isWindows ? 0 : 10;
  return stdout.split('\n').filter((line) => line.trim().split(/\s+/)[column]?.trim() === name);
}
