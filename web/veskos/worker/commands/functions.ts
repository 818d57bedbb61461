import { sendOnce } from '../../api/changes/confirmChange';
import type { Failure } from '../../api/client/serviceReply';
import type { Body } from '../../api/contract/index';
import { sendToReached } from '../../device/screenRules/commonState';
import { FuncCommandCode as Code, NumPadKeyCode } from '../../foundation/enums/commands';
import type { MessageId } from '../../foundation/messages/lookup';
import { PTZ_FUNCTIONS, TIMECODE_FUNCTIONS } from '../../foundation/tables/consoleTabCommands';
import type { BizDataModel } from '../businessModel';
import type { WebWorkerFetch } from '../httpClient';
import type { DeskScreen, WorkerEditorModel } from '../modelTypes';
import {
  type CommandResult,
  type DeviceStatus,
  type KeyCommand,
  type KeyNotice,
  type KeySubject,
  PageMessageKind,
  WorkerMessageType,
} from '../protocol';
import type { ScreenChoice } from '../UnansweredScreenKeys';
import { type AppLogger, createModuleLogger, runLogged } from '../workerLog';
import { instructionDel, presetSave } from './panelKeys';
import { leaveToPage, PGMEdit, screenFreeze, screenFTB } from './screenKeys';
import { loadToPgm, swap, timeAdd, timeReduce } from './settingKeys';

const FUNC_KEY_TIMEOUT_MS = 15_000;
/** After this time the operator is told that a key waits. Who presses it again would take it back. */
const WAIT_NOTICE_MS = 2000;

type HoldRequest = `POST vexhub/screen/${'freeze' | 'ftb' | 'pgm-edit'}`;

/** Which screens a key is for, and how the operator is told of what it does. */
interface HoldPress {
  screens: readonly DeskScreen[];
  actionId: KeySubject['actionId'];
}

export interface FuncKeyTools {
  model: BizDataModel;
  /** The page's data of now, with the choice of screens for which the key was pressed. */
  editor: WorkerEditorModel;
  /** Up to when the operator had seen what others have frozen, blacked or released, by the clock of the worker. */
  holdsSeenUntilMs: number;
  appLogger: AppLogger;
  /** Sends the request for a press, and gives true once that was taken. The operator is told if not. */
  sendFetch<Name extends HoldRequest>(
    name: Name,
    press: HoldPress,
    toBody: (ofDevices: { snList?: string[] }) => Body<Name>,
  ): Promise<boolean>;
  postResult(tag: Code, data: CommandResult): void;
  /** Tells the operator why a key does nothing. */
  refuse(key: KeyCommand, reasonId: MessageId): void;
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
  [Code.matchPGM]: leaveToPage,
  [Code.PGMEdit]: PGMEdit,
  [Code.take]: leaveToPage,
  [Code.cut]: leaveToPage,
  [Code.swap]: swap,
  [Code.loadToPgm]: loadToPgm,
};

/** The keys that the worker itself carries out on the chosen screens. */
const WORKS_ON_CHOICE: readonly number[] = [Code.screenFreeze, Code.screenFTB, Code.PGMEdit];

const LOCK_KEYS: readonly number[] = [Code.lockPanel, Code.unlockPanel];

/** What a small console does by itself. It has a lock of its own, so its lock keys must not lock the page. */
const DONE_BY_SMALL_CONSOLE = [...LOCK_KEYS, Code.PGMEdit, Code.take, Code.cut];

/**
 * The keys that only concern the page: the lock of the panel, those that change the sources on the desk, the views
 * beside the console, the number pad, which types into the page's fields, and the keys for cameras and timecode. The
 * service itself does the work of the last two, and the page only shows it.
 */
const PAGE_KEYS: ReadonlySet<unknown> = new Set([
  ...LOCK_KEYS,
  ...[Code.deviceSwitch, Code.inputTypeSwitch],
  ...[Code.mvr, Code.companionSwitchOn, Code.companionSwitchOff],
  ...Object.values(NumPadKeyCode),
  ...PTZ_FUNCTIONS,
  ...TIMECODE_FUNCTIONS,
]);

/**
 * Runs the function keys. One that finds nothing to act on is dropped, and mostly says why. Only FREEZE, BLACK and PGM
 * EDIT may wait, for the page to say which screens are chosen.
 */
export class FuncsCommand {
  private readonly tools: Omit<FuncKeyTools, 'editor' | 'holdsSeenUntilMs'>;

  constructor(model: BizDataModel, webFetch: WebWorkerFetch) {
    const appLogger = createModuleLogger(model.postToPage, 'FuncsCommand');
    const tellFailure = (payload: Failure, subject: KeySubject) =>
      model.postToPage({ type: WorkerMessageType.KeyFailed, payload, subject });
    const postResult: FuncKeyTools['postResult'] = (tag, data) =>
      model.postToPage({ type: PageMessageKind.func, payload: { tag, data } });
    this.tools = {
      model,
      appLogger,
      async sendFetch(name, { screens, actionId }, toBody) {
        const subject = { actionId, name: screens.map((screen) => screen.name).join(', ') };
        const noteSent = () =>
          model.postToPage({ type: WorkerMessageType.KeySent, payload: { name, body: toBody({}) } });
        const tellWaiting = () => model.postToPage({ type: WorkerMessageType.KeyUnanswered, subject });
        const notice = setTimeout(tellWaiting, WAIT_NOTICE_MS);
        const answer = sendToReached(screens, (ofDevices) =>
          webFetch.send(name, { body: toBody(ofDevices), timeout: FUNC_KEY_TIMEOUT_MS }),
        );
        const failure = await sendOnce(answer);
        clearTimeout(notice);
        appLogger('info', `响应结果：${JSON.stringify(await answer)}`);
        // Without an answer, the devices may have done it all the same.
        if (!failure || failure.isInDoubt) noteSent();
        if (failure) tellFailure(failure, subject);
        return !failure;
      },
      postResult,
      refuse({ command }, data) {
        const extra: KeyNotice = { type: 'message', data };
        postResult(command, { extra });
      },
    };
  }

  commandDispatcher(key: KeyCommand, deviceStatus?: DeviceStatus): true {
    if (deviceStatus?.isOrlanMini && DONE_BY_SMALL_CONSOLE.includes(key.command)) return true;
    if (PAGE_KEYS.has(key.command)) {
      this.tools.postResult(key.command, {});
      return true;
    }
    const operation = FUNC_KEYS[key.command];
    const { model, appLogger } = this.tools;
    const { holdsSeenUntilMs } = model;
    const run = (choice?: ScreenChoice) => {
      const editor = { ...model.getEditorModel(), ...choice };
      const tools = { ...this.tools, editor, holdsSeenUntilMs };
      runLogged(appLogger, key.command, () => operation?.(tools, key, deviceStatus));
    };
    const tellDropped = (reasonId: MessageId) => this.tools.refuse(key, reasonId);
    if (operation && WORKS_ON_CHOICE.includes(key.command)) model.screenKeys.afterAll(run, tellDropped);
    else if (operation) run();
    else this.tools.appLogger('info', '特效指令执行失败，未找到函数');
    return true;
  }
}
