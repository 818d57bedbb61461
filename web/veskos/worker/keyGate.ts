import { findObstacle } from '../device/capabilities/obstacles';
import { isOutsideShow } from '../foundation/config/routes';
import {
  DeviceCommandCode,
  FuncCommandCode,
  InputCommandCode,
  LayerCommandCode,
  PresetCommandCode,
  ScreenCommandCode,
} from '../foundation/enums/commands';
import { DeviceOnlineState } from '../foundation/enums/device';
import { EditorAttrKind } from '../foundation/enums/editor';
import { isMember } from '../foundation/enums/memberName';
import { DataChangeCommandTag } from '../foundation/enums/messages';
import { DeviceReportTag } from '../foundation/enums/reportTags';
import { formatTag } from '../foundation/logging/formatTag';
import type { MessageId } from '../foundation/messages/lookup';
import type { BizDataModel } from './businessModel';
import { type DeviceStatus, type KeyCommand, type ReportHeader, WorkerMessageType } from './protocol';
import type { AppLogger } from './workerLog';

const KEY_BLOCKED_FAMILIES = [
  PresetCommandCode,
  InputCommandCode,
  LayerCommandCode,
  ScreenCommandCode,
  DeviceCommandCode,
];

const KEY_BLOCKED_FUNC_COMMANDS: readonly number[] = [
  FuncCommandCode.PGMEdit,
  FuncCommandCode.screenFreeze,
  FuncCommandCode.screenFTB,
  FuncCommandCode.matchPGM,
  FuncCommandCode.layerEffectTimeAdd,
  FuncCommandCode.layerEffectTimeQuickAddStart,
  FuncCommandCode.layerEffectTimeMinus,
  FuncCommandCode.layerEffectTimeQuickMinusStart,
  FuncCommandCode.layerEffectSwitch,
  FuncCommandCode.layerEffectSwitchReverse,
  FuncCommandCode.presetSave,
  FuncCommandCode.take,
  FuncCommandCode.cut,
  FuncCommandCode.swap,
];

/** The keys that are needed in trouble. */
const RESCUE_COMMANDS: readonly number[] = [
  FuncCommandCode.PGMEdit,
  FuncCommandCode.screenFreeze,
  FuncCommandCode.screenFTB,
  FuncCommandCode.presetSave,
];

const ORLANMINI_REFUSED_COMMANDS: readonly number[] = [
  ScreenCommandCode.screenCreate,
  ScreenCommandCode.screenDelete,
  ScreenCommandCode.screenDeleteMuti,
  ScreenCommandCode.screenDeleteEmpty,
  FuncCommandCode.deviceSwitch,
  FuncCommandCode.inputTypeSwitch,
];

const ORDINARY_DESK: DeviceStatus = { isOrlanMini: false };

/** Decides whether a key may act, and gives the kind of its desk if so. A refused key is dropped for good. */
export function passKeyGate(
  model: BizDataModel,
  { tag, header, key }: { tag: number; header?: ReportHeader; key: KeyCommand },
  log: AppLogger,
): DeviceStatus | undefined {
  const bar = isStartOfDesk(key) ? undefined : findKeyBar(model, key.command, header?.sn);
  if (bar) {
    const { reason, detail = '', reasonId } = bar;
    log('info', `[worker][${reason}]被屏蔽的控台按键：command=${key.command}, tag=${formatTag(tag)}${detail}`);
    if (reasonId && !isOfOtherComputer(model, tag, header?.sn)) {
      model.postToPage({ type: WorkerMessageType.KeyDropped, payload: { reasonId } });
    }
    return undefined;
  }

  const sn = header?.sn;
  const status = sn ? checkOrlanMiniDeviceStatus(model, { tag, sn }, key, log) : ORDINARY_DESK;
  return status?.isOrlanMini && ORLANMINI_REFUSED_COMMANDS.includes(key.command) ? undefined : status;
}

/**
 * Whether a desk says that it has started. It says so once, as if by a key. That acts on no device, and a desk that goes
 * unheard stays dark, so neither the page nor a busy device keeps it out.
 */
const isStartOfDesk = ({ command }: KeyCommand) => command === DataChangeCommandTag.miniConsoleReady;

/** Whether a key is on a small console that works for another computer. Its reports come here too. */
export function isOfOtherComputer(model: BizDataModel, tag: number, sn = ''): boolean {
  const binding = model.getMiniBindingConfigMap().get(sn);
  if (binding) return !binding.pcBinding?.bindingStatus;
  return tag === DeviceReportTag.miniDeskKeyTag || model.getOrlanminiDeviceList().some((device) => device.sn === sn);
}

/** Why no key of a kind acts now: in the words of the log, and in those for the operator if the keys are not dark. */
interface KeyBar {
  reason: string;
  detail?: string;
  reasonId?: MessageId;
}

function findKeyBar(model: BizDataModel, command: number, deskSn = ''): KeyBar | undefined {
  // A small console is a place of its own, which this page does not concern.
  const isSmall = model.getMiniBindingConfigMap().has(deskSn);
  if (!isSmall && shouldBlockBusinessCommand(model.currentRoute, command)) {
    return { reason: '页面屏蔽', detail: `, 当前页面: ${model.currentRoute}` };
  }
  if (!isSmall && model.getEditorModel().curEditorAttr === EditorAttrKind.LiveBKGAttr) {
    return { reason: 'LiveBKG编辑模式屏蔽', reasonId: 'desk-key-live-bkg' };
  }
  // A small console works its own switcher, and any other desk all devices of the project.
  const boundSn = model.getMiniBindingConfigMap().get(deskSn)?.switcherBinding?.deviceSn;
  const devices = model.deviceList.filter(
    ({ sn, online }) => online !== DeviceOnlineState.offline && (!boundSn || sn === boundSn),
  );
  const obstacle = findObstacle(
    RESCUE_COMMANDS.includes(command) ? 'rescue' : 'switch',
    devices.map((device) => ({ ...device, ...model.getBlockState(device.sn) })),
  );
  return (
    obstacle && {
      reason: '设备阻塞',
      detail: `, 按键被屏蔽时设备状态: ${obstacle.device.status}`,
      reasonId: obstacle.reasonId,
    }
  );
}

export const shouldBlockBusinessCommand = (route: string, command: number) =>
  isOutsideShow(route) &&
  (KEY_BLOCKED_FUNC_COMMANDS.includes(command) || KEY_BLOCKED_FAMILIES.some((family) => isMember(family, command)));

/**
 * Checks the key of a small console, which acts only for the computer and the switcher that it is bound to. Until its
 * bindings have been read, its keys are dropped. They must not count as keys of the large desk, which act on every
 * device.
 */
function checkOrlanMiniDeviceStatus(
  model: BizDataModel,
  { tag, sn }: { tag: number; sn: string },
  { command, payload }: KeyCommand,
  log: AppLogger,
): DeviceStatus | undefined {
  const mini = model.getOrlanminiDeviceList().find((device) => device.sn === sn);
  const binding = model.getMiniBindingConfigMap().get(sn);
  if (!binding && !mini && tag !== DeviceReportTag.miniDeskKeyTag) return ORDINARY_DESK;

  function tell(reasonId: MessageId): undefined {
    // The operator is told nothing here, because the console has started and no key was pressed.
    if (isStartOfDesk({ command })) return;
    const notice = { name: mini?.deviceName || sn, reasonId };
    model.postToPage({ type: WorkerMessageType.KeyDropped, payload: notice });
  }
  const { pcBinding, switcherBinding } = binding ?? {};
  if (pcBinding?.uuid === '') return tell('desk-mini-unbound');
  if (!pcBinding?.bindingStatus) return undefined;
  if (mini?.online === DeviceOnlineState.offline) return tell('desk-mini-offline');
  const boundSn = switcherBinding?.deviceSn;
  if (!boundSn) return undefined;

  const projectId = model.getEngineCommonData()?.identify;
  const switcher = model.getDeviceInfo(boundSn);
  if (!projectId || switcher?.projectInfo?.identify !== projectId) {
    return void log('info', `[worker] 跳过处理：设备${boundSn}不在当前工程内`);
  }
  if (switcher.online === DeviceOnlineState.offline) return tell('desk-mini-switcher-offline');
  if (payload?.deviceSN !== boundSn) {
    return void log('info', `[worker] 跳过处理：payload deviceSn ${payload?.deviceSN} 不匹配绑定设备 ${boundSn}`);
  }
  return { isOrlanMini: true, miniSn: sn, keyAtMs: performance.now(), switcherSn: boundSn };
}
