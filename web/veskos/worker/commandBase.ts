import type { ServiceReply } from '../api/client/serviceReply';
import type { Data, EndpointName } from '../api/contract/index';
import { EN_MESSAGES, MESSAGE_TABLES, type MessageId } from '../foundation/messages/dictionaries';
import { LocaleId } from '../foundation/messages/localeId';
import type { BizDataModel } from './businessModel';
import type { FetchOptions, WebWorkerFetch } from './httpClient';
import type { DeviceStatus, KeyCommand } from './protocol';
import { type AppLogger, createModuleLogger, runLogged } from './workerLog';

/** How long a command may wait, in milliseconds. After that the operator may have selected something else. */
export const HELD_COMMAND_LIFE_MS = 5000;

interface AnyCommand {
  command: number | string;
  index?: number;
}

export type Operation<Command> = (command: Command, deviceStatus?: DeviceStatus) => unknown;

/** The operations by command code. */
export type CommandEvents<Command> = Readonly<Record<number | string, Operation<Command> | undefined>>;

export interface HeldTask {
  task(params?: object): void;
}

/** The common part of the command modules. */
export class CommandBase<Command extends AnyCommand = KeyCommand> {
  commandEvents: CommandEvents<Command> = {};
  readonly pendingCommandTask = new Map<string, HeldTask>();
  readonly appLogger: AppLogger;

  constructor(
    /** The name of the module for the log. */
    readonly name: string,
    readonly model: BizDataModel,
    readonly webFetch: WebWorkerFetch,
    /** The field of the model without which no command runs. */
    readonly dependencyKey?: keyof BizDataModel,
  ) {
    this.appLogger = createModuleLogger(model.postToPage, name);
  }

  /** Starts the operation of a command without waiting for it. Gives false when the command was put off or refused. */
  commandDispatcher(command: Command, deviceStatus?: DeviceStatus, skipPrecheck = false): boolean {
    if (!skipPrecheck && !this.precheck(command, deviceStatus)) return false;
    const code = command.command;
    const operation = Object.hasOwn(this.commandEvents, code) ? this.commandEvents[code] : undefined;
    if (operation) runLogged(this.appLogger, code, () => operation(command, deviceStatus));
    else this.appLogger('error', `${this.name}=>${code}指令执行失败，未找到函数`);
    return true;
  }

  precheck(command: Command, deviceStatus?: DeviceStatus): boolean {
    if (!this.dependencyKey || this.model[this.dependencyKey] !== undefined) return true;
    this.appendCommand(command, deviceStatus);
    this.appLogger('info', `业务数据不存在，缓存指令-${JSON.stringify(command)}, undefined`);
    return false;
  }

  /** Puts a command off until the module runs it again, unless it is then too old or another project is open. */
  appendCommand(command: Command, deviceStatus?: DeviceStatus): void {
    const key = `${command.command}-${command.index}`;
    const heldAt = performance.now();
    const projectId = this.model.getEngineCommonData()?.identify;
    const isStale = () =>
      performance.now() - heldAt > HELD_COMMAND_LIFE_MS || projectId !== this.model.getEngineCommonData()?.identify;

    this.pendingCommandTask.set(key, {
      task: (params = {}) => {
        if (isStale()) return this.removeCommand(key);
        this.appLogger('info', `缓存指令执行>>>>>>>>-${JSON.stringify(command)}-${JSON.stringify(params)}}`);
        if (this.commandDispatcher({ ...command, params }, deviceStatus, true)) this.removeCommand(key);
      },
    });
  }

  removeCommand(key: string): void {
    this.pendingCommandTask.delete(key);
    this.appLogger('info', `缓存指令移除>>>>>>>>-${key}}`);
  }

  clearCommand(): void {
    this.pendingCommandTask.clear();
  }

  /** Sends a request. Resolves with the reply whatever its code, and rejects when there is none. */
  async sendFetch<Name extends EndpointName>(
    name: Name,
    options?: FetchOptions<Name>,
  ): Promise<ServiceReply<Data<Name>>> {
    const { data } = await this.webFetch.fetch(name, options);
    this.appLogger('info', `响应结果：${JSON.stringify(data)}`);
    return data;
  }

  formatMessage(): (descriptor: { id: MessageId }) => string {
    const locale = this.model.getLocale() || LocaleId.zhCN;
    this.appLogger('info', `响应按键上报指令，当前语言为-${locale}`);
    return ({ id }) => (MESSAGE_TABLES.get(locale) ?? EN_MESSAGES)[id] ?? '';
  }
}
