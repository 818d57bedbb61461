import type { BizDataModel } from './businessModel';
import type { WebWorkerFetch } from './httpClient';
import type { DeviceStatus, KeyCommand } from './protocol';
import { type AppLogger, createModuleLogger, runLogged } from './workerLog';

interface AnyCommand {
  command: number | string;
  index?: number;
}

export type Operation<Command> = (command: Command, deviceStatus?: DeviceStatus) => unknown;

/** The operations by command code. */
export type CommandEvents<Command> = Readonly<Record<number | string, Operation<Command> | undefined>>;

/** The common part of the command modules. */
export class CommandBase<Command extends AnyCommand = KeyCommand> {
  commandEvents: CommandEvents<Command> = {};
  readonly appLogger: AppLogger;

  constructor(
    /** The name of the module for the log. */
    readonly name: string,
    readonly model: BizDataModel,
    readonly webFetch: WebWorkerFetch,
  ) {
    this.appLogger = createModuleLogger(model.postToPage, name);
  }

  /** Starts the operation of a command without waiting for it. Gives false when the command was refused. */
  commandDispatcher(command: Command, deviceStatus?: DeviceStatus): boolean {
    if (!this.precheck(command, deviceStatus)) return false;
    const code = command.command;
    const operation = Object.hasOwn(this.commandEvents, code) ? this.commandEvents[code] : undefined;
    if (operation) runLogged(this.appLogger, code, () => operation(command, deviceStatus));
    else this.appLogger('error', `${this.name}=>${code}指令执行失败，未找到函数`);
    return true;
  }

  /** Says whether a command may run now. */
  precheck(_command: Command, _deviceStatus?: DeviceStatus): boolean {
    return true;
  }
}
