import { join } from 'node:path';
import { appLog, messageOf } from '../core/log';
import { getAppRoot, getResourcesPath, isArchiveEnabled } from '../core/packagedPath';
import { findFile, type SystemTools } from '../core/systemTools';

const PROGRAM = 'VeskoConsoleMonitor.exe';
const MODULE_FOLDER = join('node_modules', 'console-monitor', 'lib');

/** The maker's module for the program that reads the sensors of a hardware console. */
export interface ConsoleMonitor {
  startMonitor(): Promise<boolean>;
  getMonitorInfo(): Promise<{ cpu: unknown; gpu: unknown; memory: unknown; fanCooling: unknown } | undefined>;
  close(): void;
}

interface MonitorHost {
  tools: Pick<SystemTools, 'system' | 'exists'>;
  /** Loads the module. Fails where it is not installed. */
  createMonitor(): Promise<ConsoleMonitor>;
}

const describe = (error: unknown) => (error instanceof Error ? error.stack : String(error));

/** Starts and stops the console monitor, of which there is one at most. */
export class ConsoleMonitorController {
  private monitor: ConsoleMonitor | undefined;
  /** Counts what was asked for, so that a start which was overtaken by a close starts nothing. */
  private lastRequest = 0;

  constructor(private readonly host: MonitorHost) {}

  async resolveConsoleMonitorExePath(): Promise<string | undefined> {
    const { system, exists } = this.host.tools;
    if (system !== 'win32') return undefined;
    try {
      const installed = isArchiveEnabled()
        ? [join(getResourcesPath(), 'app.asar.unpacked', MODULE_FOLDER, PROGRAM), join(getResourcesPath(), PROGRAM)]
        : [];
      return await findFile([...installed, join(getAppRoot(), MODULE_FOLDER, PROGRAM)], exists);
    } catch (error) {
      appLog.error(`[ConsoleMonitorController] 解析监控器路径失败: ${describe(error)}`);
      return undefined;
    }
  }

  async handleStartConsoleMonitor(): Promise<boolean> {
    const request = ++this.lastRequest;
    const path = await this.resolveConsoleMonitorExePath();
    if (path) {
      process.env.VESKO_CONSOLE_MONITOR_EXE = path;
      appLog.info(`[ConsoleMonitorController] 使用监控器路径: ${path}`);
    } else {
      appLog.warn('[ConsoleMonitorController] 未解析到监控器路径，将使用默认路径');
    }
    try {
      const monitor = await this.host.createMonitor();
      if (request !== this.lastRequest) return false;
      this.monitor = monitor;
    } catch (error) {
      this.monitor = undefined;
      appLog.error(`[ConsoleMonitorController] 启动失败: 监控器未初始化 ${messageOf(error)}`);
      return false;
    }
    return this.startMonitor(this.monitor);
  }

  private async startMonitor(monitor: ConsoleMonitor): Promise<boolean> {
    appLog.info('[ConsoleMonitorController] 启动监控器');
    try {
      const isRunning = await monitor.startMonitor();
      appLog.info(`[ConsoleMonitorController] 启动监控器完成: ${isRunning ? '成功' : '失败'}`);
      return isRunning;
    } catch (error) {
      appLog.error(`[ConsoleMonitorController] 启动监控器异常: ${describe(error)}`);
      return false;
    }
  }

  async handleGetConsoleMonitorInfo() {
    if (!this.monitor) {
      appLog.info('[ConsoleMonitorController] 监控器未初始化');
      return null;
    }
    const info = await this.monitor.getMonitorInfo();
    if (!info) {
      appLog.info('[ConsoleMonitorController] 获取监控信息失败');
      return null;
    }
    const { cpu, gpu, memory, fanCooling } = info;
    const reading = { cpu, gpu, memory, fans: fanCooling };
    appLog.info(`[ConsoleMonitorController] 获取监控信息成功: ${JSON.stringify(reading)}`);
    return reading;
  }

  handleCloseConsoleMonitor(): void {
    this.lastRequest++;
    try {
      this.monitor?.close();
    } catch (error) {
      appLog.error('[ConsoleMonitorController] 关闭监控器失败', JSON.stringify({ message: messageOf(error) }));
    }
    this.monitor = undefined;
  }
}
