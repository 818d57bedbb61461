import {
  type ChangeReply,
  cancelledReply,
  type Failure,
  failedReply,
  unansweredReply,
} from '../../api/client/serviceReply';
import { postPresetDelete, postPresetUpdateName } from '../../api/endpoints/presets';
import { lasting } from '../../api/stores/terms';
import { confirmOnDevices, readAfterBase } from '../../device/core/confirmOnDevices';
import { type AggregatedPreset, listPresetScreenGuids } from '../../device/presets/presetList';
import { buildDeleteScenesPayload, buildRenameScenesPayload } from '../../device/presets/presetRequests';
import { getProtocolSnList } from '../../device/project/projectMembers';
import { readMissed } from '../../device/reread/rereadSection';
import { normalizeName } from '../../device/texts/names';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { devicesOf, findScreens } from '../switching/switchTargets';
import { findPreset, findShare, getPresetListCache, isSamePreset, presetsAtom } from './presets';

/** Why a preset cannot have this name. The preset with this serial may keep its own. */
export function findNameFlaw(name: string, serial: number | undefined): MessageId | undefined {
  const wanted = normalizeName(name);
  if (!wanted) return 'confit-name-empty-error';
  const isTaken = presetsAtom.get().some((other) => other.serial !== serial && normalizeName(other.name) === wanted);
  return isTaken ? 'presets-name-conflict' : undefined;
}

const getProtocolSnListByScenes = (presets: readonly AggregatedPreset[]) =>
  getProtocolSnList(presets.flatMap(({ sceneInfoList }) => sceneInfoList.map(({ sn }) => sn)));

/**
 * Gives presets with the shares of all devices of their screens. One that has just joined may not have listed its own yet,
 * and would keep that as it was. Gives a failure when a device does not tell, or the project is closed meanwhile.
 */
async function readWhole(presets: readonly AggregatedPreset[]): Promise<AggregatedPreset[] | Failure> {
  const isOpen = lasting();
  const guids = listPresetScreenGuids(presets.flatMap(({ sceneInfoList }) => sceneInfoList));
  const readings = devicesOf(findScreens(guids)).map((sn) => readMissed(sn, Key.presetList));
  const areKnown = !(await Promise.all(readings)).includes(false);
  if (!isOpen()) return cancelledReply();
  if (!areKnown) return unansweredReply();
  return presets.map((preset) => {
    const whole = findPreset(preset.serial);
    return whole && isSamePreset(whole, preset) ? whole : preset;
  });
}

export async function renameScene(preset: AggregatedPreset, name: string): Promise<Failure | undefined> {
  const whole = await readWhole([preset]);
  if ('code' in whole) return whole;
  const body = whole.flatMap((one) => buildRenameScenesPayload(one, name, getProtocolSnListByScenes([one])));
  if (body.length === 0) return failedReply('no device takes it');
  return confirmPresetChange(body, postPresetUpdateName(body), (sn) => findShare(sn, preset.serial)?.name === name);
}

export async function deleteScenes(presets: readonly AggregatedPreset[]): Promise<Failure | undefined> {
  const whole = await readWhole(presets);
  if ('code' in whole) return whole;
  const body = buildDeleteScenesPayload(whole, getProtocolSnListByScenes(whole));
  if (body.length === 0) return presets.length > 0 ? failedReply('no device takes it') : undefined;
  return confirmDeletion(body, postPresetDelete(body));
}

/** Waits until the page no longer lists the presets that this request deletes. */
export function confirmDeletion(
  body: ReturnType<typeof buildDeleteScenesPayload>,
  request: Promise<ChangeReply>,
): Promise<Failure | undefined> {
  const hasNone = (sn: string) =>
    !getPresetListCache(sn).some(({ guid }) => body.some((item) => item.sn === sn && item.data.includes(guid)));
  return confirmPresetChange(body, request, hasNone);
}

/** The list changes by reports only. Gives nothing once it shows the change on every device. */
export async function confirmPresetChange(
  items: readonly { sn: string }[],
  request: Promise<ChangeReply>,
  isDone: (sn: string) => boolean,
): Promise<Failure | undefined> {
  const snList = items.map(({ sn }) => sn);
  const failure = await confirmOnDevices(snList, Key.presetList, request, isDone);
  if (failure) return failure;
  return snList.every(isDone) ? undefined : { ...failedReply('not confirmed'), isInDoubt: true };
}

export const readPresetList = (sn: string) => readAfterBase(sn, Key.presetList);
