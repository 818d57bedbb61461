// The function keys that change the settings of the next take or load, which the page applies without a request.
import { AdditionInfoSign } from '../../foundation/enums/businessSnapshot';
import { DeviceWorkMode } from '../../foundation/enums/device';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import type { SwitchSettings } from '../modelTypes';
import type { DeviceStatus, KeyCommand, SettingChange } from '../protocol';
import type { FuncKey, FuncKeyTools } from './functions';
import { hasViewAndSelection, isSplicing } from './keyTargets';

export const EFFECT_STEP_MS = 100;
export const MIN_EFFECT_TIME_MS = 100;
export const MAX_EFFECT_TIME_MS = 10_000;

const SELECT_FIRST = 'editor-please-select-the-screen-first';

/** The settings that a small console sends together with its key. */
const TOLD_SWAP = { sign: AdditionInfoSign.takeCutEffect, field: 'swapEnable', fault: '解析特效信息失败' };
const TOLD_LOAD_TARGET = { sign: AdditionInfoSign.sceneInfo, field: 'loadToPgm', fault: '解析loadToPgmInfo失败' };

export const toLoadTarget = (loadToPgm: OnOff) => (loadToPgm ? RegionFlag.PGM : RegionFlag.PVW);

export const timeAdd: FuncKey = (tools, key) => layerEffectTimeChange(tools, key, EFFECT_STEP_MS);
export const timeReduce: FuncKey = (tools, key) => layerEffectTimeChange(tools, key, -EFFECT_STEP_MS);

export const swap: FuncKey = (tools, key, deviceStatus) => {
  const editor = tools.model.getEditorModel();
  const isMini = getSwitcherOfMini(key, deviceStatus) !== undefined;
  if (!isMini && isSplicing(editor)) return;
  if (!isMini && !hasViewAndSelection(editor)) return tools.refuse(key, SELECT_FIRST);
  const told = isMini ? readToldSwitch(tools, key, TOLD_SWAP) : undefined;
  const enable = told ?? (tools.model.getSwitchSettings().enableSwap ? OnOff.off : OnOff.on);
  propose(tools, { enableSwap: enable }, { ...key, options: { enable } }, deviceStatus);
};

export const loadToPgm: FuncKey = (tools, key, deviceStatus) => {
  const { model } = tools;
  const switcherSn = getSwitcherOfMini(key, deviceStatus);
  const switcher = model.getDeviceInfo(switcherSn);
  if (switcherSn && !switcher) return;
  if (!switcher && !hasViewAndSelection(model.getEditorModel())) return tools.refuse(key, SELECT_FIRST);
  const isSplicer = switcher ? switcher.mode?.workMode === DeviceWorkMode.splicer : isSplicing(model.getEditorModel());
  // The key of a splicer is always lit, because it always loads to the programme. A press must not change the setting
  // of the project's switchers.
  if (isSplicer) return model.getDataChangeMgt()?.orlanminiHandler.tellAgain(deviceStatus?.miniSn);
  const told = switcher && readToldSwitch(tools, key, TOLD_LOAD_TARGET);
  const enable = told ?? (model.getSwitchSettings().loadToState === RegionFlag.PGM ? OnOff.off : OnOff.on);
  const options = { enable };
  propose(tools, { loadToState: toLoadTarget(enable) }, { ...key, options }, deviceStatus);
};

function layerEffectTimeChange(tools: FuncKeyTools, key: KeyCommand, stepMs: number) {
  const editor = tools.model.getEditorModel();
  if (isSplicing(editor)) return;
  if (!hasViewAndSelection(editor)) return tools.refuse(key, SELECT_FIRST);
  const { type, time: oldTime } = tools.model.getSwitchSettings().switchEffect;
  if (stepMs > 0 ? oldTime >= MAX_EFFECT_TIME_MS : oldTime <= MIN_EFFECT_TIME_MS) return;
  const switchEffect = { type, time: Math.min(MAX_EFFECT_TIME_MS, Math.max(MIN_EFFECT_TIME_MS, oldTime + stepMs)) };
  propose(tools, { switchEffect }, { ...key, options: switchEffect });
}

/** Has the page apply new settings. All desks show them at once, and a small console with that key does already. */
function propose(
  { model, postResult }: FuncKeyTools,
  settings: Partial<SwitchSettings>,
  extra: SettingChange<object>,
  shownBy?: DeviceStatus,
): void {
  model.settingsAhead.propose(settings);
  model.getDataChangeMgt()?.startDataChange(shownBy);
  postResult(extra.command, { extra });
}

const getSwitcherOfMini = (key: KeyCommand, status: DeviceStatus | undefined) =>
  (status?.isOrlanMini && key.payload?.deviceSN) || undefined;

function readToldSwitch({ appLogger }: FuncKeyTools, key: KeyCommand, told: typeof TOLD_SWAP): OnOff | undefined {
  const content = key.additionInfos?.find(({ infoSign }) => infoSign === told.sign)?.content;
  try {
    const value = content ? JSON.parse(content)?.[told.field] : undefined;
    if (value === undefined || value === null) return undefined;
    return Number(value) ? OnOff.on : OnOff.off;
  } catch {
    return void appLogger('error', told.fault);
  }
}
