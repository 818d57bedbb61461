import { isDeviceBlocked } from '../device/capabilities/deviceState';
import {
  DeviceCommandCode,
  FuncCommandCode,
  InputCommandCode,
  LayerCommandCode,
  PresetCommandCode,
  ScreenCommandCode,
} from '../foundation/enums/commands';
import { EditorAttrKind } from '../foundation/enums/editor';
import { isMember } from '../foundation/enums/memberName';
import type { BizDataModel } from './businessModel';
import type { DeviceStatus, KeyCommand, ReportHeader } from './protocol';
import type { AppLogger } from './workerLog';

export const KEY_BLOCKED_ROUTES: readonly string[] = [
  '/engineering',
  '/device-upgrade',
  '/device-setting',
  '/external-setting',
  '/mini-setting',
];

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

const ORLANMINI_REFUSED_COMMANDS: readonly number[] = [
  ScreenCommandCode.screenCreate,
  ScreenCommandCode.screenDelete,
  ScreenCommandCode.screenDeleteMuti,
  ScreenCommandCode.screenDeleteEmpty,
  FuncCommandCode.deviceSwitch,
  FuncCommandCode.inputTypeSwitch,
];

const ORDINARY_DESK: DeviceStatus = { isOrlanMini: false, miniStatus: false };

/** Gives the kind of desk for a key that may act, and nothing for one that is refused. A refused key is gone. */
export function passKeyGate(
  model: BizDataModel,
  { tag, header, key }: { tag: number; header?: ReportHeader; key: KeyCommand },
  log: AppLogger,
): DeviceStatus | undefined {
  const refuse = (reason: string, detail = '') =>
    void log('info', `[worker][${reason}]被屏蔽的控台按键：command=${key.command}, tag=${tag}${detail}`);

  if (shouldBlockBusinessCommand(model.currentRoute, key.command)) {
    return refuse('页面屏蔽', `, 当前页面: ${model.currentRoute}`);
  }
  if (model.getEditorModel().curEditorAttr === EditorAttrKind.LiveBKGAttr) return refuse('LiveBKG编辑模式屏蔽');
  const current = model.getDevice();
  const state = current && model.getBlockState(current.sn);
  if (isDeviceBlocked(state)) return refuse('设备阻塞', `, 按键被屏蔽时设备状态: ${state?.status}`);

  const status = header?.sn ? checkOrlanMiniDeviceStatus(model, header.sn, key.payload?.deviceSN, log) : ORDINARY_DESK;
  return status?.isOrlanMini && ORLANMINI_REFUSED_COMMANDS.includes(key.command) ? undefined : status;
}

export const shouldBlockBusinessCommand = (route: string, command: number) =>
  KEY_BLOCKED_ROUTES.includes(route) &&
  (KEY_BLOCKED_FUNC_COMMANDS.includes(command) || KEY_BLOCKED_FAMILIES.some((family) => isMember(family, command)));

/** A small console acts only for the computer and the switcher that it is bound to. */
function checkOrlanMiniDeviceStatus(
  model: BizDataModel,
  miniSn: string,
  payloadSn: string | undefined,
  log: AppLogger,
): DeviceStatus | undefined {
  const binding = model.getMiniBindingConfigMap().get(miniSn);
  if (!binding) return ORDINARY_DESK;
  const boundSn = binding.switcherBinding?.deviceSn;
  if (!boundSn || !binding.pcBinding?.bindingStatus) return undefined;

  const projectId = model.getEngineCommonData()?.identify;
  if (!projectId || model.getDeviceInfo(boundSn)?.projectInfo?.identify !== projectId) {
    return void log('info', `[worker] 跳过处理：设备${boundSn}不在当前工程内`);
  }
  if (payloadSn !== boundSn) {
    return void log('info', `[worker] 跳过处理：payload deviceSn ${payloadSn} 不匹配绑定设备 ${boundSn}`);
  }
  return { isOrlanMini: true, miniStatus: true, miniSn };
}
