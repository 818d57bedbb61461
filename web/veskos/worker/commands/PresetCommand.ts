import { rateLimit } from '../../../common/rateLimit';
import { listPresetScreenGuids } from '../../device/presets/presetList';
import { PresetCommandCode as Code, FuncCommandCode } from '../../foundation/enums/commands';
import type { MessageId } from '../../foundation/messages/lookup';
import type { BizDataModel } from '../businessModel';
import { CommandBase } from '../commandBase';
import type { WebWorkerFetch } from '../httpClient';
import type { WorkerPreset } from '../modelTypes';
import {
  type CommandResult,
  type DeviceStatus,
  type KeyCommand,
  type KeyNotice,
  PageMessageKind,
  ResultAction,
} from '../protocol';

/** The time within which several presses count as one. */
const SAVE_INTERVAL_MS = 50;

/** The preset key that the operator pressed after the SAVE key. */
export interface SaveKeyPress {
  keyId: number | undefined;
  /** The serial of the preset on the key, or 0 for a free key. */
  presetId: number;
}

/** A preset as its key showed it. */
export interface PresetOnKey {
  serial: number;
  name: string;
  /** The guids of its shares. Another preset may have got the serial since. */
  guids: readonly string[];
}

/** A preset key that loads, as the desk takes it. */
export interface PresetKeyPress extends PresetOnKey {
  /** Whether the desk was in its save mode and has sent the key as one that loads all the same. */
  isMeantToLoad: boolean;
}

/** The screens of a preset that a small console has played itself. The page then shows these screens. */
export interface PresetPlayedElsewhere {
  screenGuids: readonly string[];
}

/** The presets that a delete key is for. */
export interface PresetDeletion {
  deleted: readonly PresetOnKey[];
}

/** Hands the preset keys of the desk to the page. */
export class PresetCommand extends CommandBase {
  private readonly saveSoon = rateLimit(
    (key: KeyCommand, status?: DeviceStatus) => this.savePreset(key, status),
    SAVE_INTERVAL_MS,
    { leading: false },
  );

  constructor(model: BizDataModel, webFetch: WebWorkerFetch) {
    super('场景', model, webFetch);
    this.commandEvents = {
      [Code.playPreset]: (key, status) => this.playPreset(key, status),
      [Code.savePreset]: (key, status) => this.saveSoon(key, status),
      [Code.deletePreset]: (key) => this.deletePreset(key),
      [Code.deleteAllPreset]: (key, status) => this.deleteAllPreset(key, status),
    };
  }

  stop(): void {
    this.saveSoon.cancel();
  }

  /**
   * Refuses keys while the outputs of one of the preset's screens are being changed. A small console has loaded its preset
   * already, so there is nothing left to refuse.
   */
  override precheck(key: KeyCommand, deviceStatus?: DeviceStatus): boolean {
    const isLoaded = deviceStatus?.isOrlanMini && key.command === Code.playPreset;
    const [preset] = isLoaded || key.command === Code.savePreset ? [] : this.find(key);
    const guids = listPresetScreenGuids(preset?.sceneInfoList ?? []);
    if (!this.model.getScreenModel().screenList.some(({ id, state }) => state && guids.includes(id))) return true;
    this.appLogger('info', `场景指令precheck, 存在阻塞态的屏幕，不可执行指令${JSON.stringify(key.payload)}`);
    this.refuse(key, 'device-is-busy');
    return false;
  }

  private find({ payload }: KeyCommand): readonly WorkerPreset[] {
    return this.model.getPreset().filter(({ serial }) => serial === Number(payload?.id ?? 0));
  }

  /**
   * Finds which preset the desk has shown on the key of this one, as the serial may have been that of another. Only the
   * shares that the key has certainly meant count.
   */
  private findShown({ serial, sceneInfoList }: WorkerPreset): PresetOnKey {
    const shown = this.model.shownAtKey
      .map(({ presets }) => presets.filter((share) => share.serial === serial))
      .filter(({ length }) => length > 0);
    const [first = sceneInfoList, ...others] = shown;
    const certain = first.filter(({ guid }) => others.every((shares) => shares.some((share) => share.guid === guid)));
    return { serial, name: first[0]?.name ?? '', guids: certain.map(({ guid }) => guid) };
  }

  /** Lets the page load the preset, in turn with its edits and takes. */
  private playPreset(key: KeyCommand, deviceStatus?: DeviceStatus): void {
    const [preset] = this.find(key);
    if (!preset) {
      // A small console has loaded it already, and a free key names none.
      if (key.payload?.id && !deviceStatus?.isOrlanMini) this.refuse(key, 'preset-gone');
      return;
    }
    const { sceneInfoList: shares } = preset;
    const screenGuids = listPresetScreenGuids(shares);
    if (deviceStatus?.isOrlanMini) {
      const extra: PresetPlayedElsewhere = { screenGuids };
      this.post(key, { action: ResultAction.selectedScreenSync, extra });
      return;
    }
    const isMeantToLoad = this.model.shownAtKey.every(({ isSaving }) => isSaving);
    const extra: PresetKeyPress = { ...this.findShown(preset), isMeantToLoad };
    this.post(key, { extra });
  }

  /** Lets the page save the preset. A small console saves by itself, and only ends the save mode of the page. */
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
    this.post(key, { action, extra });
  }

  private deletePreset(key: KeyCommand): void {
    const presets = this.find(key);
    const shares = presets.flatMap(({ sceneInfoList }) => sceneInfoList);
    this.appLogger('info', `删除场景 - presetListData：${JSON.stringify(shares)}`);
    this.delete(key, presets, '删除单个场景请求参数：');
  }

  /**
   * Deletes all presets that the desk has certainly shown, or those of its switcher if the key is on a small console, which
   * shows no others and is told of none.
   */
  private deleteAllPreset(key: KeyCommand, status?: DeviceStatus): void {
    const isShown = ({ sn }: { sn: string }) => !status?.switcherSn || sn === status.switcherSn;
    const told = this.model.getListsAtKey('presets');
    const presets = this.model
      .getPreset()
      .filter(({ sceneInfoList }) => sceneInfoList.some(isShown))
      .filter(({ serial }) => told.every((shares) => shares.some((share) => share.serial === serial)));
    this.delete(key, presets, '删除全部场景请求参数：');
  }

  /** Lets the page delete presets. Only that knows whether it has saved others over them. */
  private delete(key: KeyCommand, presets: readonly WorkerPreset[], title: string): void {
    const extra: PresetDeletion = { deleted: presets.map((preset) => this.findShown(preset)) };
    this.appLogger('info', title + JSON.stringify(extra));
    this.post(key, { extra });
  }

  private refuse(key: KeyCommand, data: MessageId): void {
    const name = this.find(key)[0]?.name;
    const actionId = key.command === Code.playPreset ? 'command-preset-select' : 'command-preset-delete';
    const extra: KeyNotice = { type: 'message', data, subject: { actionId, name } };
    this.post(key, { action: ResultAction.message, extra });
  }

  private post({ command: tag }: KeyCommand, data: CommandResult): void {
    this.model.postToPage({ type: PageMessageKind.preset, payload: { tag, data } });
  }
}
