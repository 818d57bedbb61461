// The function keys that start and end the saving of a preset.
import { FuncCommandCode } from '../../foundation/enums/commands';
import { OnOff } from '../../foundation/enums/screen';
import { ResultAction } from '../protocol';
import type { FuncKey } from './functions';

/** The SAVE key, as the desk takes it. */
export interface SavePress {
  keyId: number | undefined;
  /** Whether the key may have been dark, and so begins a saving that may be open on the page already. */
  isMeantToBegin: boolean;
}

export const presetSave: FuncKey = ({ model, postResult, appLogger }, key, deviceStatus) => {
  const miniSn = deviceStatus?.isOrlanMini ? deviceStatus.miniSn : undefined;
  if (miniSn && model.getMiniFeatureData(miniSn)?.SaveSceneSync?.Support !== OnOff.on) {
    return appLogger('info', `[presetSave] mini SaveSceneSync 不支持，忽略场景保存：${miniSn}`);
  }
  appLogger('info', `场景保存按钮指令上报panelCommand：${JSON.stringify(key)}`);
  // What a small console or a custom key has shown is not known.
  const isMeantToBegin = deviceStatus?.isOrlanMini === false && model.shownAtKey.some(({ isSaving }) => !isSaving);
  const extra: SavePress = { keyId: key.index, isMeantToBegin };
  postResult(key.command, { action: ResultAction.before, extra, isMiniAndInProject: deviceStatus });
};

/** Ends the saving of a preset that waits for its preset key. Both delete keys do this. */
export const instructionDel: FuncKey = ({ postResult, appLogger }) => {
  appLogger('info', '场景取消保存按钮指令上报panelCommand：');
  postResult(FuncCommandCode.switchDel, { action: ResultAction.before });
};
