// The function keys that change the sources on the desk, or start and end the saving of a preset.
import { FuncCommandCode } from '../../foundation/enums/commands';
import { OnOff } from '../../foundation/enums/screen';
import { ResultAction } from '../protocol';
import type { FuncKey } from './functions';

/** Gives the next entry of a list. Gives nothing if the present one is not in the list, or is the only one. */
function nextAfter<Entry>(list: readonly Entry[], current: Entry | undefined): Entry | undefined {
  const place = list.indexOf(current as Entry);
  const next = list[(place + 1) % list.length];
  return place < 0 || next === current ? undefined : next;
}

export const deviceSwitch: FuncKey = ({ model, postResult }, { command }) => {
  const sn = nextAfter(model.getActiveScreenSnList(), model.getCurrentPanelDevice()?.sn);
  if (sn) postResult(command, { extra: { sn, signalType: model.getSignalType() } });
};

export const inputTypeSwitch: FuncKey = ({ model, postResult }, { command }) => {
  const signalType = nextAfter(model.getSignalTypeList(), model.getSignalType());
  const device = model.getCurrentPanelDevice();
  if (signalType && device) postResult(command, { extra: { sn: device.sn, signalType } });
};

export const presetSave: FuncKey = ({ model, postResult, appLogger }, key, deviceStatus) => {
  const miniSn = deviceStatus?.isOrlanMini ? deviceStatus.miniSn : undefined;
  if (miniSn && model.getMiniFeatureData(miniSn)?.SaveSceneSync?.Support !== OnOff.on) {
    return appLogger('info', `[presetSave] mini SaveSceneSync 不支持，忽略场景保存：${miniSn}`);
  }
  appLogger('info', `场景保存按钮指令上报panelCommand：${JSON.stringify(key)}`);
  postResult(key.command, { action: ResultAction.before, extra: { keyId: key.index } });
};

/** Ends the saving of a preset that waits for its preset key. Both delete keys do this. */
export const instructionDel: FuncKey = ({ postResult, appLogger }) => {
  appLogger('info', '场景取消保存按钮指令上报panelCommand：');
  postResult(FuncCommandCode.switchDel, { action: ResultAction.before });
};
