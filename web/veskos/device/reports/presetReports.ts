import * as v from 'valibot';
import { id, listOf, recordOf } from '../../api/contract/fields';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import type { PresetRecord } from '../../foundation/types/preset';
import { deviceManager } from '../core/DeviceManager';
import { allModalStore } from '../core/modelStores';
import { changeNamed, dropWhere, putItems } from './listChanges';
import { mergeReported } from './mergeReported';
import { aboutSection, changesSection, readAgain, wholeRecord, withBody } from './readReport';
import type { ReportHandlers, SignedReport } from './reportBus';

const guid = v.string();
const PRESET = wholeRecord<PresetRecord>({ guid, serial: id, name: v.string(), screens: v.array(recordOf()) });

const readPresets = (sn: string) => deviceManager.getDeviceStoreByKey(sn, Key.presetList) ?? [];

/** A preset tells the name of each of its screens and whether that still exists. */
function onScreensChanged({ protocolHeader: { sn } }: SignedReport<unknown>): void {
  if (readPresets(sn).length > 0) readAgain(sn, Key.presetList);
}

/** Deleted or replaced, each with the serial number of its device. A late report must not bring one back. */
const deletedScenes = new Set<string>();

/** A preset that is saved anew keeps its serial and gets another guid. No deletion is reported for the old one. */
function handleSceneCreate(sn: string, preset: PresetRecord): void {
  const old = readPresets(sn).find(({ serial }) => serial === preset.serial);
  if (old?.guid === preset.guid) return;
  // A device that was reset may give the guid again.
  if (deletedScenes.has(`${sn} ${preset.guid}`)) {
    readAgain(sn, Key.presetList);
    return;
  }
  if (old) deletedScenes.add(`${sn} ${old.guid}`);
  deviceManager.changeDeviceSection(sn, Key.presetList, (presets) =>
    putItems(presets, 'serial', [preset]).toSorted((a, b) => a.serial - b.serial),
  );
}

/** The preset leaves all devices at once. One that has kept its share says so when it is asked. */
function handleSceneDeleteReport(sn: string, guids: string[]): void {
  for (const gone of guids) deletedScenes.add(`${sn} ${gone}`);
  const serials = readPresets(sn).flatMap((preset) => (guids.includes(preset.guid) ? preset.serial : []));
  deviceManager.changeDeviceSection(sn, Key.presetList, (old) => dropWhere(old, (one) => guids.includes(one.guid)));

  const isGone = ({ serial }: PresetRecord) => serials.includes(serial);
  for (const other of deviceManager.getDeviceSNList().filter((one) => readPresets(one).some(isGone))) {
    deviceManager.changeDeviceSection(other, Key.presetList, (old) => dropWhere(old, isGone));
    readAgain(other, Key.presetList);
  }
}

export const presetReportHandlers: ReportHandlers = {
  [Tag.sceneCreateTag]: aboutSection(Key.presetList, PRESET, handleSceneCreate),
  [Tag.tag0B0101]: aboutSection(Key.presetList, v.object({ list: listOf({ presetId: id }) }), (sn, { list }) => {
    const known = readPresets(sn).map(({ presetId, serial }) => presetId ?? serial);
    if (list.some(({ presetId }) => !known.includes(presetId))) readAgain(sn, Key.presetList);
  }),
  [Tag.sceneRenameTag]: changesSection(Key.presetList, listOf({ guid, name: v.string() }), (old, entries) =>
    changeNamed(old, 'guid', entries, mergeReported),
  ),
  [Tag.sceneDeleteTag]: aboutSection(Key.presetList, v.array(guid), handleSceneDeleteReport),
  [Tag.sceneOnScreenDisplayTag]: changesSection(
    Key.presetList,
    v.object({ list: listOf({ guid, currentRegion: id }) }),
    (old, { list }) => changeNamed(old, 'guid', list, mergeReported),
  ),

  // On some devices presets and takes share one effect.
  [Tag.tag0B0102]: aboutSection(
    Key.switchEffectInfo,
    v.object({ presetEffect: v.object({ type: id, time: v.number() }) }),
    (sn, { presetEffect }) => {
      deviceManager.changeDeviceSection(sn, Key.sceneEffectInfo, () => presetEffect);
      readAgain(sn, Key.switchEffectInfo);
    },
  ),

  [Tag.presetKeyFrameStatusTag]: withBody(v.object({ enable: v.optional(v.unknown()) }), ({ enable }) =>
    allModalStore.set(
      mergeReported(allModalStore.get(), { preset: { setting: { keyFrameStatus: enable === OnOff.on } } }),
    ),
  ),

  [Tag.createNormalScreenTag]: onScreensChanged,
  [Tag.updateNormalScreenNameDataTag]: onScreensChanged,
  [Tag.deleteNormalScreenTag]: onScreensChanged,
};
