import * as v from 'valibot';
import { id, listOf, recordOf } from '../../api/contract/fields';
import { ownedBy } from '../../api/stores/owners';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { logger } from '../../foundation/logging/logger';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import type { PresetRecord } from '../../foundation/types/preset';
import { deviceManager } from '../core/DeviceManager';
import { keyFrameStatusAtom } from '../core/modelStores';
import { forgetOrphan, isOrphan, markOrphan } from '../presets/orphanShares';
import { getDeleteIdentifiers, getPresetId, isDeletedBy } from '../presets/presetList';
import { changeNamed, dropWhere, putItems } from './listChanges';
import { mergeReported } from './mergeReported';
import { aboutSection, changesSection, readAgain, wholeRecord, withBody } from './readReport';
import { deviceReportBus, type ReportHandlers, type SignedReport } from './reportBus';

const guid = v.string();
const PRESET = wholeRecord<PresetRecord>({ guid, serial: id, name: v.string(), screens: v.array(recordOf()) });

const DELETED = v.pipe(
  v.unknown(),
  v.transform(getDeleteIdentifiers),
  v.check((deleted) => Object.values(deleted).flat().length > 0, 'no preset'),
);

const readPresets = (sn: string) => deviceManager.getDeviceStoreByKey(sn, Key.presetList) ?? [];

/**
 * Reads the presets again after screens have changed. The record of a preset contains the names of its screens and
 * whether they still exist.
 */
function onScreensChanged({ protocolHeader: { sn } }: SignedReport<unknown>): void {
  if (readPresets(sn).length > 0) readAgain(sn, Key.presetList);
}

/**
 * All presets that were listed or deleted, each as the serial number of its device and its guid. A late report must not
 * bring back one that has gone since, and none tells that of a preset that was replaced.
 */
const knownPresets = ownedBy('device', new Set<string>());

/** Notes which presets the devices list, however that became known. Gives the function that ends it. */
export const followPresetLists = () =>
  deviceManager.watchSection(Key.presetList, (sn) => {
    for (const { guid: listed } of readPresets(sn)) knownPresets.add(`${sn} ${listed}`);
  });

/** The presets whose record has come, named by device and preset number. They are reported a second time. */
const announced = ownedBy('device', new Set<string>());

/**
 * Stores a new preset. A preset that is saved over an old one has the same serial and another guid. No deletion is
 * reported for the old preset, so it is replaced here.
 */
function handleSceneCreate(sn: string, preset: PresetRecord): void {
  announced.add(`${sn} ${getPresetId(preset)}`);
  const old = readPresets(sn).find(({ serial }) => serial === preset.serial);
  if (old?.guid === preset.guid) return;
  // Either this report is late, or the device was reset and has given the same guid again. Only the device can tell.
  if (knownPresets.has(`${sn} ${preset.guid}`)) {
    readAgain(sn, Key.presetList);
    return;
  }
  if (old) {
    const replaced = { sn, presetId: getPresetId(preset), replacedGuids: [old.guid] };
    logger.info('[ScenePreset] 场景覆盖，按 serial 替换旧场景', replaced);
  }
  deviceManager.changeDeviceSection(sn, Key.presetList, (presets) =>
    putItems(presets, 'serial', [preset]).toSorted((a, b) => a.serial - b.serial),
  );
}

/**
 * Removes deleted presets from all devices as soon as one device reports the deletion. A device that has kept its share
 * is read again, and the share stays out of sight.
 */
function handleSceneDeleteReport(sn: string, deleted: ReturnType<typeof getDeleteIdentifiers>): void {
  const isDeleted = isDeletedBy(deleted);
  const shares = readPresets(sn).filter(isDeleted);
  const serials = shares.map(({ serial }) => serial);
  // The report of its making may come only after this.
  for (const gone of deleted.guids) knownPresets.add(`${sn} ${gone}`);
  deviceManager.changeDeviceSection(sn, Key.presetList, (old) => dropWhere(old, isDeleted));
  void forgetOrphans(sn, deleted.guids);

  const isGone = ({ serial }: PresetRecord) => serials.includes(serial);
  for (const other of deviceManager.getDeviceSNList().filter((one) => readPresets(one).some(isGone))) {
    for (const share of readPresets(other).filter(isGone)) markOrphan(other, share.guid);
    deviceManager.changeDeviceSection(other, Key.presetList, (old) => dropWhere(old, isGone));
    readAgain(other, Key.presetList);
  }
  if (serials.length > 0) deviceReportBus.emit('presets-deleted', serials);
}

/**
 * Forgets the orphans among presets that their own device has deleted. An older reading may still bring them back, so
 * this waits for a new one. What that lists has been restored meanwhile, and is shown.
 */
async function forgetOrphans(sn: string, guids: readonly string[]): Promise<void> {
  const gone = guids.filter((one) => isOrphan(sn, { guid: one }));
  if (gone.length === 0 || !(await deviceManager.reloadSections(sn, [Key.presetList], 'background'))) return;
  for (const one of gone) forgetOrphan(sn, one);
  const isBack = readPresets(sn).some((preset) => gone.includes(preset.guid));
  // A new list has all who show presets look again.
  if (isBack) deviceManager.changeDeviceSection(sn, Key.presetList, (presets) => [...presets]);
}

export const presetReportHandlers: ReportHandlers = {
  [Tag.sceneCreateTag]: aboutSection(Key.presetList, PRESET, handleSceneCreate),
  [Tag.presetCreateTag]: aboutSection(Key.presetList, v.object({ list: listOf({ presetId: id }) }), (sn, { list }) => {
    const missed = list.filter(({ presetId }) => !announced.delete(`${sn} ${presetId}`));
    if (missed.length > 0) readAgain(sn, Key.presetList);
  }),
  [Tag.sceneRenameTag]: changesSection(Key.presetList, listOf({ guid, name: v.string() }), (old, entries) =>
    changeNamed(old, 'guid', entries, mergeReported),
  ),
  [Tag.sceneDeleteTag]: aboutSection(Key.presetList, DELETED, handleSceneDeleteReport),
  [Tag.sceneOnScreenDisplayTag]: changesSection(
    Key.presetList,
    v.object({ list: listOf({ serial: id, currentRegion: id }) }),
    (old, { list }) => changeNamed(old, 'serial', list, mergeReported),
  ),

  // On some devices the transition for presets is also the one for takes, so that is read again.
  [Tag.switchEffectTag]: aboutSection(
    Key.switchEffectInfo,
    v.object({ presetEffect: v.object({ type: id, time: v.number() }) }),
    (sn, { presetEffect }) => {
      deviceManager.changeDeviceSection(sn, Key.sceneEffectInfo, () => presetEffect);
      readAgain(sn, Key.switchEffectInfo);
    },
  ),

  [Tag.presetKeyFrameStatusTag]: withBody(v.object({ enable: v.optional(v.unknown()) }), ({ enable }) =>
    keyFrameStatusAtom.set(enable === OnOff.on),
  ),

  [Tag.createNormalScreenTag]: onScreensChanged,
  [Tag.updateNormalScreenNameDataTag]: onScreensChanged,
  [Tag.deleteNormalScreenTag]: onScreensChanged,
};
