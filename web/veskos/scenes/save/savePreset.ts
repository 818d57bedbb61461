import { isTaken } from '../../api/changes/confirmChange';
import { repeatChange } from '../../api/changes/repeatChange';
import { tellUnder } from '../../api/changes/tellRefusal';
import { type ChangeReply, cancelledReply, type Failure, isSuccess } from '../../api/client/serviceReply';
import { OWN_DESK } from '../../api/contract/desk/addressees';
import { postPresetCreate } from '../../api/endpoints/presets';
import {
  fetchHabit,
  fetchHabitPositions,
  postVideoStationPositionSingleBinding,
} from '../../api/endpoints/stationRequests';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { rereadSection } from '../../device/reread/rereadSection';
import { BindingWay } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { DataChangeCommandTag } from '../../foundation/enums/messages';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff, ScreenLoadingType } from '../../foundation/enums/screen';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { logger } from '../../foundation/logging/logger';
import { formatMessage } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceDataLoadList, readDeviceSnapshot } from '../../foundation/stores/readDeviceSections';
import { readPressTime } from '../../foundation/utils/readInputTime';
import { within } from '../../foundation/utils/within';
import { LONGEST_WAIT_MS, layerEditsSettled } from '../../layers/actions/editsUnderWay';
import { useEditorStore } from '../../layers/layerEditorStore';
import { PRESET_DETAIL_TYPE } from '../../sync/keyBindings/assignKeys';
import { ConsoleWorkerBridge } from '../../worker/ConsoleWorkerBridge';
import { confirmPresetChange, readPresetList } from '../list/changePresets';
import { findFreeSerial, noteOwnSave, notePreset } from '../list/notePreset';
import { findPreset, findShare } from '../list/presets';
import { describeLackingDevices } from '../load/loadObstacles';
import { canFollow, devicesOf, findScreens } from '../switching/switchTargets';
import { Turn } from '../switching/Turn';
import { namesOf, tellObstacle } from '../switching/tellOperator';
import { tracePresetPerf } from '../tracePresetPerf';
import { buildPresetCreateData, type PresetForm } from './presetCreateParams';
import { listOmitted } from './presetForm';
import { syncToBoundMiniDevices } from './syncToSmallConsoles';

/** A free key of the desk, on which a new preset is to lie. */
export interface PresetKey {
  keyPosition: number;
  habitId: number;
  projectId: string;
}

/**
 * Where a preset is saved: over the one with this serial, or on this key of the desk. Without either it is a new
 * preset, and the desk finds a key for it.
 */
export interface SaveTarget {
  /** The serial of the preset that is overwritten. */
  serial?: number;
  key?: PresetKey;
  /** When a key of the desk has named this target, by the clock of the page. */
  namedAtMs?: number;
}

/**
 * Saves a preset. Gives nothing when every device lists it. Where nothing was sent, it gives the reason in the operator's
 * words.
 */
export async function savePreset(form: PresetForm, target: SaveTarget): Promise<Failure | string | undefined> {
  // A click that a busy page takes up late may be older than the key. It meant the target before, and would overwrite another.
  if ((readPressTime() ?? Infinity) < (target.namedAtMs ?? 0))
    return formatMessage({ id: 'preset-save-target-changed' });
  const turn = new Turn(ScreenLoadingType.save).hold(form.screens);
  const saving = saveInTurn(form, target, turn).finally(() => turn.finish(true));
  if (target.serial) noteOwnSave(target.serial, saving);
  return saving;
}

/** For so long a new preset waits for a device that has listed its presets before. */
const LONGEST_READING_MS = 300;

/** Reads which serials are taken on a device, since the report of one may have been lost. */
const readSerials = (sn: string) =>
  readDeviceDataLoadList(sn).includes(DeviceStoreKey.presetList)
    ? within(LONGEST_READING_MS, rereadSection(sn, DeviceStoreKey.presetList, true))
    : readPresetList(sn);

async function saveInTurn(form: PresetForm, target: SaveTarget, turn: Turn): Promise<Failure | string | undefined> {
  const { switchEffect } = useEditorStore.getState();
  const isReplaced = notePreset(target.serial);
  const holders = findPreset(target.serial)?.sceneInfoList.map(({ sn }) => sn) ?? [];
  const away = holders.filter((sn) => !canFollow(sn));
  // It would keep its old part of the preset, which would go on air with the new one.
  if (away.length > 0) return formatMessage({ id: 'preset-save-unreachable' }, { name: namesOf(away) });
  const snList = devicesOf(findScreens(form.screens)).filter(canFollow);
  if (snList.length === 0) return formatMessage({ id: 'editor-please-select-the-screen-first' });

  // A device overwrites without asking.
  const readings = snList.map(target.serial ? readPresetList : readSerials);
  const edits = layerEditsSettled(snList, form.screens, LONGEST_WAIT_MS);
  const hasCome = await turn.comes(Promise.all([edits, isReplaced(), ...readings]));
  if (hasCome !== undefined && (await isReplaced())) return formatMessage({ id: 'preset-gone' });
  if (!hasCome || !(await edits) || turn.isOver) return formatMessage({ id: 'preset-save-unsettled' });

  const serial = target.serial ?? findFreeSerial();
  const keyBinding = target.key && { ...target.key, areaType: CommandCategory.preset };
  // A device that is no longer part of the preset gets an empty share, or its old one would go on air with the new.
  const whole = { ...form, omittedLayers: listOmitted(form) };
  const isHolder = (sn: string) => findShare(sn, serial) !== undefined;
  const body = useDeviceListStore
    .getState()
    .deviceList.filter(({ sn }) => snList.includes(sn) || isHolder(sn))
    .map(({ sn }) => {
      return { sn, data: buildPresetCreateData(serial, whole, readDeviceSnapshot(sn), switchEffect), keyBinding };
    });
  const oldGuids = new Map(body.map(({ sn }) => [sn, findShare(sn, serial)?.guid]));

  // The key is bound before the reports come, or the desk would give the preset its first free key.
  if (target.key) handleSceneKeyBinding(serial, target.key, [target.key.keyPosition]);
  const trace = { seq: tagSequence.next(DeviceReportTag.sceneCreateTag), startedAt: Date.now() };
  logger.info('[场景绑定] 协议下发');
  tracePresetPerf('save-request-start', trace);
  // Another console may have taken the serial for a preset of its own.
  const isSaved = (sn: string) => {
    const share = findShare(sn, serial);
    return share !== undefined && share.guid !== oldGuids.get(sn) && share.name === form.name;
  };
  const request = postPresetCreate(body, { seq: trace.seq });
  // The list of presets may follow late. The look is kept once there is an answer.
  void isTaken(request).then((isKept) => isKept && turn.finish(true));
  const saving = confirmPresetChange(body, request, isSaved);
  if (!target.serial) noteOwnSave(serial, saving);
  const failure = await saving;
  // The service may still be about to save what the screens show, so nothing that waits may change it.
  if (failure?.code === ReplyCode.failure) turn.finish(false);
  tracePresetPerf('save-response-received', trace);
  if (!failure) {
    logger.info('[场景绑定] 协议成功');
    void syncToBoundMiniDevices(body);
    if (target.key) void bindPresetPositionKey(serial, target.key);
    tellObstacle(describeLackingDevices(findPreset(serial)?.sceneInfoList ?? []));
  }
  if (failure && target.key) handleSceneKeyBinding(serial, target.key, null);
  return failure;
}

/**
 * The service puts the new preset on its key by itself. Where it has kept the preset without a key, this binds it, unless
 * another console has changed that since. So the keys are read before each request, also before a repetition.
 */
async function bindPresetPositionKey(serial: number, { keyPosition, habitId, projectId }: PresetKey): Promise<void> {
  let isSent = false;
  const failure = await repeatChange(async (): Promise<ChangeReply> => {
    const [habits, positions] = await Promise.all([
      fetchHabit({ habitId }, OWN_DESK),
      fetchHabitPositions({ habitId, projectId }, OWN_DESK),
    ]);
    if (!isSuccess(habits)) return habits;
    if (!isSuccess(positions)) return positions;
    const habit = habits.data.find(({ id }) => id === habitId);
    const id = String(serial);
    const presets = positions.data.filter(
      ({ businessType, originId }) => businessType === CommandCategory.preset && originId === projectId,
    );
    const isKept = presets.some(({ businessId }) => businessId === id);
    const hasKey = presets.some(({ businessId, positions: keys }) => businessId === id && keys?.length);
    const isFree = !presets.some(({ positions: keys }) => keys?.includes(keyPosition));
    if (!habit || !isKept || hasKey || !isFree) return cancelledReply();
    logger.info('[场景绑定] 执行兜底绑定');
    const body = {
      keyPosition,
      configId: habit.configId,
      habitId,
      areaType: CommandCategory.preset,
      bindingWay: BindingWay.keyBinding,
      originId: projectId,
      businessObjects: [{ id, type: CommandCategory.preset, originId: projectId }],
      projectId,
    };
    isSent = true;
    return postVideoStationPositionSingleBinding(body, OWN_DESK);
  });
  // Where only the keys could not be read, nothing says that the preset lacks its own.
  if (failure && isSent) tellUnder('preset-modal-binding')(failure);
}

function handleSceneKeyBinding(serial: number, { habitId, projectId }: PresetKey, positions: number[] | null): void {
  logger.info('[场景绑定][handleSceneKeyBinding] 保存场景绑定关系:', { serial, keyPosition: positions?.[0] });
  ConsoleWorkerBridge.peekInstance()?.sendDataChangeCommand(DataChangeCommandTag.appendSceneBindDataTag, {
    businessId: String(serial),
    businessType: CommandCategory.preset,
    businessDetailType: PRESET_DETAIL_TYPE,
    positions,
    habitId,
    originId: projectId,
    projectId,
    hide: OnOff.off,
  });
}
