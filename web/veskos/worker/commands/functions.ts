import { type Failure, failedReply, type ServiceReply } from '../../api/client/serviceReply';
import type { Body, EndpointName } from '../../api/contract/index';
import { FuncCommandCode as Code, NumPadKeyCode } from '../../foundation/enums/commands';
import { PTZ_FUNCTIONS, TIMECODE_FUNCTIONS } from '../../foundation/tables/consoleTabCommands';
import type { BizDataModel } from '../businessModel';
import { isAccepted, type WebWorkerFetch } from '../httpClient';
import {
  type CommandResult,
  type DeviceStatus,
  type KeyCommand,
  type KeySubject,
  PageMessageKind,
  WorkerMessageType,
} from '../protocol';
import { type AppLogger, createModuleLogger, runLogged } from '../workerLog';
import { deviceSwitch, inputTypeSwitch, instructionDel, presetSave } from './panelKeys';
import { matchPGM, PGMEdit, screenFreeze, screenFTB, switchOnPage } from './screenKeys';
import { loadToPgm, swap, timeAdd, timeReduce } from './settingKeys';

const FUNC_KEY_TIMEOUT_MS = 15_000;

export interface FuncKeyTools {
  model: BizDataModel;
  appLogger: AppLogger;
  /** Gives the reply of an accepted request. A refusal gives nothing, silence rejects, and the operator hears of both. */
  sendFetch<Name extends EndpointName>(
    name: Name,
    body: Body<Name>,
    subject: KeySubject,
  ): Promise<ServiceReply | undefined>;
  postResult(tag: Code, data: CommandResult): void;
}

export type FuncKey = (tools: FuncKeyTools, key: KeyCommand, deviceStatus?: DeviceStatus) => unknown;

const FUNC_KEYS: Readonly<Partial<Record<number, FuncKey>>> = {
  [Code.layerEffectTimeAdd]: timeAdd,
  [Code.layerEffectTimeQuickAddStart]: timeAdd,
  [Code.layerEffectTimeMinus]: timeReduce,
  [Code.layerEffectTimeQuickMinusStart]: timeReduce,
  [Code.screenFreeze]: screenFreeze,
  [Code.screenFTB]: screenFTB,
  [Code.presetSave]: presetSave,
  [Code.switchDel]: instructionDel,
  [Code.switchMutiDel]: instructionDel,
  [Code.matchPGM]: matchPGM,
  [Code.PGMEdit]: PGMEdit,
  [Code.take]: switchOnPage,
  [Code.cut]: switchOnPage,
  [Code.swap]: swap,
  [Code.deviceSwitch]: deviceSwitch,
  [Code.inputTypeSwitch]: inputTypeSwitch,
  [Code.loadToPgm]: loadToPgm,
};

const LOCK_KEYS: readonly number[] = [Code.lockPanel, Code.unlockPanel];

/**
 * These keys concern the page alone: the lock of the panel, what stands beside the console, the number pad, which types
 * into the page's fields, and the keys for cameras and timecode. What those do is done by the service, and the page only
 * shows it.
 */
const PAGE_KEYS: ReadonlySet<unknown> = new Set([
  ...LOCK_KEYS,
  ...[Code.mvr, Code.companionSwitchOn, Code.companionSwitchOff],
  ...Object.values(NumPadKeyCode),
  ...PTZ_FUNCTIONS,
  ...TIMECODE_FUNCTIONS,
]);

/** The function keys. None is ever held back: a key that does not apply when it arrives is dropped. */
export class FuncsCommand {
  private readonly tools: FuncKeyTools;

  constructor(model: BizDataModel, webFetch: WebWorkerFetch) {
    const appLogger = createModuleLogger(model.postToPage, 'FuncsCommand');
    const tellFailure = (payload: Failure, subject: KeySubject) =>
      model.postToPage({ type: WorkerMessageType.KeyFailed, payload, subject });
    this.tools = {
      model,
      appLogger,
      async sendFetch(name, body, subject) {
        const response = await webFetch.fetch(name, { body, timeout: FUNC_KEY_TIMEOUT_MS }).catch((error) => {
          tellFailure(failedReply(), subject);
          throw error;
        });
        appLogger('info', `响应结果：${JSON.stringify(response)}`);
        if (isAccepted(response)) return response.data;
        tellFailure(response.data.code ? (response.data as Failure) : failedReply(), subject);
        return undefined;
      },
      postResult: (tag, data) => model.postToPage({ type: PageMessageKind.func, payload: { tag, data } }),
    };
  }

  commandDispatcher(key: KeyCommand, deviceStatus?: DeviceStatus): true {
    // A small console locks itself alone. The large desk would show a lock that it does not have.
    if (deviceStatus?.isOrlanMini && LOCK_KEYS.includes(key.command)) return true;
    if (PAGE_KEYS.has(key.command)) {
      this.tools.postResult(key.command, {});
      return true;
    }
    const operation = FUNC_KEYS[key.command];
    if (operation) runLogged(this.tools.appLogger, key.command, () => operation(this.tools, key, deviceStatus));
    else this.tools.appLogger('info', '特效指令执行失败，未找到函数');
    return true;
  }
}
