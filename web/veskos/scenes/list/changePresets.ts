import { type ChangeReply, type Failure, failedReply } from '../../api/client/serviceReply';
import { postPresetDelete, postPresetUpdateName } from '../../api/endpoints/presets';
import { confirmOnDevices, readAfterBase } from '../../device/core/confirmOnDevices';
import type { AggregatedPreset } from '../../device/presets/presetList';
import { isDeviceAcceptedForLoading } from '../../device/project/projectMembers';
import { describeDeviceObstacle, tellLeftOut } from '../../device/settings/deviceRules';
import { normalizeName } from '../../device/texts/names';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { canFollow } from '../switching/switchTargets';
import { findUnlistedObstacle } from './findUnlistedObstacle';
import { notePreset } from './notePreset';
import { findPreset, findShare, getPresetListCache, presetsAtom } from './presets';

/** Why a preset cannot have this name. The preset with this serial may keep its own. */
export function findNameFlaw(name: string, serial: number | undefined): MessageId | undefined {
  const wanted = normalizeName(name);
  if (!wanted) return 'confit-name-empty-error';
  const isTaken = presetsAtom.get().some((other) => other.serial !== serial && normalizeName(other.name) === wanted);
  return isTaken ? 'presets-name-conflict' : undefined;
}

/** Lists the shares of presets by device. A device that has left the project keeps its own. */
function listSharesByDevice(presets: readonly AggregatedPreset[]) {
  const shares = presets.flatMap(({ sceneInfoList }) => sceneInfoList);
  const snList = new Set(shares.map(({ sn }) => sn).filter(isDeviceAcceptedForLoading));
  return [...snList].map((sn) => ({ sn, shares: shares.filter((share) => share.sn === sn) }));
}

/**
 * Gives these presets as they are after the saves over them that are under way. Those give them new guids and the name that
 * they had, so what is changed before would come back.
 */
async function untilSaved(presets: readonly AggregatedPreset[]): Promise<AggregatedPreset[]> {
  const areReplaced = await Promise.all(presets.map(({ serial }) => notePreset(serial)()));
  return presets.flatMap(({ serial }, at) => (areReplaced[at] ? [] : (findPreset(serial) ?? [])));
}

/**
 * Says which device of a preset takes no change now. It would keep its part of a deleted preset, and bring that into the
 * next one with the same number.
 */
const findAwayDevice = ({ sceneInfoList }: AggregatedPreset): string | undefined =>
  sceneInfoList
    .filter(({ sn }) => isDeviceAcceptedForLoading(sn))
    .map(({ sn }) => describeDeviceObstacle('switch', sn))
    .find(Boolean);

/**
 * Renames a preset on those of its devices that are there, and names the others. Where nothing was sent, it gives the
 * reason in the operator's words.
 */
export async function renameScene(preset: AggregatedPreset, name: string): Promise<Failure | string | undefined> {
  const snList = listSharesByDevice([preset]).map(({ sn }) => sn);
  const obstacle = findUnlistedObstacle() ?? describeDeviceObstacle('switch', ...snList);
  if (obstacle) return obstacle;
  const all = listSharesByDevice(await untilSaved([preset]));
  const present = all.filter(({ sn }) => canFollow(sn));
  const body = present.map(({ sn, shares }) => ({
    sn,
    data: shares.map(({ guid, serial }) => ({ guid, name, serial })),
  }));
  if (body.length === 0) return failedReply('no device takes it');
  const isRenamed = (sn: string) => findShare(sn, preset.serial)?.name === name;
  const failure = await confirmPresetChange(body, postPresetUpdateName(body), isRenamed);
  if (!failure) tellLeftOut(all);
  return failure;
}

/**
 * Deletes presets on all their devices. Those of a device that takes no change now stay, and keep no other one. What was
 * not sent has its reason in the operator's words.
 */
export async function deleteScenes(presets: readonly AggregatedPreset[]): Promise<Failure | string | undefined> {
  if (presets.length === 0) return undefined;
  const obstacle = findUnlistedObstacle();
  if (obstacle) return obstacle;
  const obstacles = presets.map(findAwayDevice);
  const away = obstacles.find(Boolean);
  const free = presets.filter((_, at) => !obstacles[at]);
  const body = listSharesByDevice(await untilSaved(free)).map(({ sn, shares }) => ({
    sn,
    data: shares.map(({ guid }) => guid),
    info: [{ serials: [...new Set(shares.map(({ serial }) => serial))] }],
  }));
  if (body.length === 0) return away ?? failedReply('no device takes it');
  const hasNone = (sn: string) =>
    !getPresetListCache(sn).some(({ guid }) => body.some((item) => item.sn === sn && item.data.includes(guid)));
  return (await confirmPresetChange(body, postPresetDelete(body), hasNone)) ?? away;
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
