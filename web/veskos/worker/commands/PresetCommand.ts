import { FuncCommandCode, PresetCommandCode } from '../../foundation/enums/commands';
import type { BizDataModel } from '../businessModel';
import { CommandBase } from '../commandBase';
import type { WebWorkerFetch } from '../httpClient';
import { type DeviceStatus, type KeyCommand, PageMessageKind, ResultAction } from '../protocol';
import { tellUnservedKey } from '../tellUnservedKey';

/** The preset key that was pressed while SAVE was lit. */
export interface SaveKeyPress {
  keyId: number | undefined;
  /** The serial of the preset on it, or 0 for a free key. */
  presetId: number;
}

/** The preset keys of the desk. */
export class PresetCommand extends CommandBase {
  constructor(model: BizDataModel, webFetch: WebWorkerFetch) {
    super('场景', model, webFetch);
    this.commandEvents = {
      [PresetCommandCode.playPreset]: (key, status) => this.playPreset(key, status),
      [PresetCommandCode.savePreset]: (key, status) => this.savePreset(key, status),
      [PresetCommandCode.deletePreset]: (key, status) => tellUnservedKey(model, key, status),
      [PresetCommandCode.deleteAllPreset]: (key, status) => tellUnservedKey(model, key, status),
    };
  }

  /** The page does the loading, in turn with its edits and takes. A small console plays the preset itself. */
  private playPreset({ command: tag, payload }: KeyCommand, deviceStatus?: DeviceStatus): void {
    const serial = Number(payload?.id ?? 0);
    if (!serial || deviceStatus?.isOrlanMini) return;
    this.model.postToPage({ type: PageMessageKind.preset, payload: { tag, data: { extra: { serial } } } });
  }

  /** The page does the saving. A small console saves by itself, and only ends the save mode. */
  private savePreset(key: KeyCommand, deviceStatus?: DeviceStatus): void {
    const action = ResultAction.before;
    if (deviceStatus?.isOrlanMini) {
      this.appLogger('info', `Mini场景保存指令仅关窗：${JSON.stringify(key)}`);
      this.model.postToPage({
        type: PageMessageKind.func,
        payload: { tag: FuncCommandCode.switchDel, data: { action } },
      });
      return;
    }
    this.appLogger('info', `场景保存指令上报panelCommand：${JSON.stringify(key)}`);
    const extra: SaveKeyPress = { keyId: key.index, presetId: Number(key.payload?.id ?? 0) };
    this.model.postToPage({ type: PageMessageKind.preset, payload: { tag: key.command, data: { action, extra } } });
  }
}
