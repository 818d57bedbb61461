import { isRecord } from '../../common/isRecord';
import { noteOthersHolds } from '../device/screenRules/othersHolds';
import type { SetBindsPayload } from '../device/settings/deskControls';
import {
  FuncCommandCode,
  InputCommandCode,
  LayerCommandCode,
  MidiCommand,
  NumPadKeyCode,
  PresetCommandCode,
  PtzKeyCode,
  ScreenCommandCode,
  TimeCodeCommandCode,
} from '../foundation/enums/commands';
import { isMember } from '../foundation/enums/memberName';
import { DataChangeCommandTag } from '../foundation/enums/messages';
import { DeviceReportTag } from '../foundation/enums/reportTags';
import { formatTag } from '../foundation/logging/formatTag';
import type { BizDataModel } from './businessModel';
import type { WebWorkerFetch } from './httpClient';
import { isOfOtherComputer, passKeyGate } from './keyGate';
import type { DeviceBlockState } from './modelTypes';
import {
  type DataChangeCommand,
  type DeviceStatus,
  type KeyCommand,
  type PanelCommand,
  type WorkerInit,
  WorkerMessageType,
} from './protocol';
import { applyScreenReport, SCREEN_REPORT_TAGS } from './screenReports';
import { type AppLogger, createAppLogger } from './workerLog';

export interface KeyModule {
  commandDispatcher(command: KeyCommand, deviceStatus?: DeviceStatus): unknown;
}

/** The modules that run commands. A key whose module is missing is logged and dropped. */
export interface CommandModules {
  dataChangeMgt: { commandDispatcher(command: DataChangeCommand): unknown };
  funcsCommand: KeyModule;
  presetCommand?: KeyModule;
  screenCommand?: KeyModule;
  inputCommand?: KeyModule;
  layerCommand: KeyModule;
  midiCommand?: KeyModule & { handleMidiCommand(movement: unknown): void; postMoves(): void };
}

const DESK_KEY = DeviceReportTag.deskKeyTag;
const MINI_KEY = DeviceReportTag.miniDeskKeyTag;
const CUSTOM_KEY = DeviceReportTag.customKeyTag;
const KNOB = DeviceReportTag.knobMoveTag;

/** The reports that the worker hears itself. The page tells it of all others. */
export const COMMAND_REPORT_TAGS = [
  ...[DESK_KEY, MINI_KEY, CUSTOM_KEY, KNOB, DeviceReportTag.BLOCK_STATUS_TAG],
  ...SCREEN_REPORT_TAGS,
];

/**
 * The module for each group of commands. If two groups contain a code, the first one counts: playing a preset is also
 * among the function codes.
 */
const MODULE_OF_FAMILY = [
  [PresetCommandCode, 'presetCommand'],
  [FuncCommandCode, 'funcsCommand'],
  [NumPadKeyCode, 'funcsCommand'],
  [PtzKeyCode, 'funcsCommand'],
  [TimeCodeCommandCode, 'funcsCommand'],
  [LayerCommandCode, 'layerCommand'],
  [ScreenCommandCode, 'screenCommand'],
  [InputCommandCode, 'inputCommand'],
  [MidiCommand, 'midiCommand'],
] as const;

/**
 * The keys that may have gone down long before they are told. The key that switches layers is held, and a deletion on air
 * cannot be taken back, so a slow finger must not delete the layer that has just taken the place of the one it meant.
 */
const HELD_KEYS: readonly number[] = [
  LayerCommandCode.layerEnable,
  LayerCommandCode.layerDelete,
  LayerCommandCode.layerDeleteMulti,
];

/** Passes each message to the module that handles it. It has no state of its own. */
export class ConsoleWorker {
  readonly appLogger: AppLogger;

  constructor(
    readonly bizDataModel: BizDataModel,
    private readonly webWorkerFetch: WebWorkerFetch,
    private readonly modules: CommandModules,
  ) {
    this.appLogger = createAppLogger(bizDataModel.postToPage, 'ConsoleWorker');
  }

  initFetch(settings: WorkerInit): void {
    this.webWorkerFetch.init(settings);
    this.bizDataModel.sourceId = settings.sourceId || this.bizDataModel.sourceId;
    this.bizDataModel.setRuntime(settings.runtime);
  }

  noteRequest(number: number): void {
    this.webWorkerFetch.noteRequest(number);
  }

  handlePanelCommand(report: PanelCommand): void {
    const { tag, header, data } = report;
    if (SCREEN_REPORT_TAGS.includes(tag)) {
      this.followScreenReport(report);
    } else if (tag === KNOB) {
      this.appLogger('info', `旋钮和推杆指令上报: tag=${formatTag(tag)}, headerSn=${header?.sn}`);
      this.modules.midiCommand?.handleMidiCommand(data);
    } else if (isRecord(data)) {
      // The movements of knobs before the key are sent first, because the key has to act on their values.
      if (tag !== DeviceReportTag.BLOCK_STATUS_TAG) this.modules.midiCommand?.postMoves();
      if (tag === DESK_KEY || tag === MINI_KEY) this.handleKeyboardCommand(report, data as unknown as KeyCommand);
      else if (tag === CUSTOM_KEY) this.handleCustomTagCommand(report, data as unknown as KeyCommand);
      else if (tag === DeviceReportTag.BLOCK_STATUS_TAG) this.handleBlockStatus(report, data);
    }
  }

  private followScreenReport(report: PanelCommand): void {
    const model = this.bizDataModel;
    const listShares = () =>
      model
        .getEditorModel()
        .screenListModel.flatMap(({ deviceList }) => deviceList.map(({ screenInfo }) => screenInfo));
    const before = listShares();
    model.setEditorModel(applyScreenReport(model.getEditorModel(), report));
    // What a small console does, or a device by itself, has no source.
    if (report.header?.source !== model.sourceId)
      model.othersHolds = noteOthersHolds(model.othersHolds, before, listShares());
  }

  handleDataChamge(command: DataChangeCommand): void {
    this.modules.dataChangeMgt.commandDispatcher(command);
  }

  setBinding(payload: SetBindsPayload): void {
    this.dispatchCommand({ command: MidiCommand.setBinds, payload: { ...payload } });
  }

  private handleKeyboardCommand({ tag, header }: PanelCommand, key: KeyCommand): void {
    // The number pad types into the page and sends nothing to a device, so no state blocks it. It may type a password,
    // so it is not logged.
    if (isMember(NumPadKeyCode, key.command)) {
      if (!isOfOtherComputer(this.bizDataModel, tag, header?.sn)) this.dispatchCommand(key);
      return;
    }
    this.appLogger('info', `按键上报, command=${key.command}, tag=${formatTag(tag)}, headerSn=${header?.sn}`);
    const deviceStatus = passKeyGate(this.bizDataModel, { tag, header, key }, this.appLogger);
    if (!deviceStatus) {
      this.bizDataModel.getDataChangeMgt()?.orlanminiHandler.tellAgain(header?.sn);
      return;
    }
    // A small console gets its data separately, so only the start of another desk asks for all data.
    if (key.command === DataChangeCommandTag.miniConsoleReady && !deviceStatus.isOrlanMini) {
      this.bizDataModel.postToPage({ type: WorkerMessageType.SyncAllDataToConsole });
    }
    this.dispatchCommand(key, deviceStatus);
  }

  /** No state of the page or the devices keeps a custom key out. */
  private handleCustomTagCommand({ tag, header }: PanelCommand, key: KeyCommand): void {
    if (isOfOtherComputer(this.bizDataModel, tag, header?.sn)) return;
    this.appLogger('info', `自定义绑定指令: tag=${formatTag(tag)}, command=${key.command}`);
    this.dispatchCommand(key);
  }

  private handleBlockStatus({ header }: PanelCommand, state: Partial<DeviceBlockState>): void {
    const { sn = header?.sn, status, subStatus } = state;
    if (sn) this.bizDataModel.setBlockDevices([{ sn, status, subStatus }]);
  }

  private dispatchCommand(key: KeyCommand, deviceStatus?: DeviceStatus): void {
    const { command } = key;
    const requests = this.bizDataModel.getDataChangeMgt()?.getRequests(deviceStatus?.miniSn);
    this.bizDataModel.shownAtKey = requests?.listShown(HELD_KEYS.includes(command)) ?? [];
    if (command === DataChangeCommandTag.miniConsoleReady) {
      this.modules.dataChangeMgt.commandDispatcher({ command, payload: undefined });
      return;
    }
    const name = command ? MODULE_OF_FAMILY.find(([family]) => isMember(family, command))?.[1] : undefined;
    const module = name && this.modules[name];
    if (module) module.commandDispatcher(key, deviceStatus);
    else if (name) this.appLogger('error', `没有找到指令${command}所属的模块的实例`);
    else this.appLogger('error', `[worker]没有找到指令${command}所属的模块类型::undefined`);
  }
}
