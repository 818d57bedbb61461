import { repeatChange } from '../../api/changes/repeatChange';
import { describeRefusal, tellRefusal } from '../../api/changes/tellRefusal';
import { type ChangeReply, type Failure, failedReply } from '../../api/client/serviceReply';
import { postPresetDelete, postPresetUpdateName } from '../../api/endpoints/presets';
import { lasting } from '../../api/stores/terms';
import { listAwaitedDevices } from '../../device/core/awaitedDevices';
import { confirmOnDevices, readAfterBase } from '../../device/core/confirmOnDevices';
import { type AggregatedPreset, listPresetScreenGuids } from '../../device/presets/presetList';
import { isDeviceAcceptedForLoading } from '../../device/project/projectMembers';
import { describeDeviceObstacle, tellLeftOut, watchDevices } from '../../device/settings/deviceRules';
import { normalizeName } from '../../device/texts/names';
import { colon } from '../../foundation/messages/colon';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { canFollow, devicesOf, findScreens } from '../switching/switchTargets';
import { namesOf } from '../switching/tellOperator';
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
 * Why a preset cannot be changed now: none of its devices takes that, or one of its screens has a device that is still to
 * list its presets, and may have a share of this one.
 */
function findChangeObstacle({ sceneInfoList }: AggregatedPreset): string | undefined {
  const awaited = listAwaitedDevices([Key.presetList]);
  const unlisted = devicesOf(findScreens(listPresetScreenGuids(sceneInfoList))).filter((sn) => awaited.includes(sn));
  if (unlisted.length > 0) return `${namesOf(unlisted)}${colon()}${formatMessage({ id: 'preset-list-unknown' })}`;
  return describeDeviceObstacle('switch', ...sceneInfoList.map(({ sn }) => sn).filter(isDeviceAcceptedForLoading));
}

/**
 * Changes presets on those of their devices that are there, and names the others, which it hands to `remember`. Of presets
 * that were not changed, it gives the reason in the operator's words.
 */
async function changePresets<Part extends { sn: string }>(
  presets: readonly AggregatedPreset[],
  toPart: (share: ReturnType<typeof listSharesByDevice>[number]) => Part,
  send: (body: Part[]) => Promise<ChangeReply>,
  isDone: (part: Part) => boolean,
  remember?: (part: Part) => void,
): Promise<Failure | string | undefined> {
  const obstacles = presets.map(findChangeObstacle);
  const obstacle = obstacles.find(Boolean);
  const parts = listSharesByDevice(await untilSaved(presets.filter((_, at) => !obstacles[at]))).map(toPart);
  const body = parts.filter(({ sn }) => canFollow(sn));
  if (body.length === 0) return obstacle ?? failedReply('no device takes it');
  const isDoneOn = (sn: string) => body.every((part) => part.sn !== sn || isDone(part));
  const failure = await confirmPresetChange(body, send(body), isDoneOn);
  if (failure) return failure;
  tellLeftOut(parts);
  for (const part of parts) if (!body.includes(part)) remember?.(part);
  return obstacle;
}

export const renameScene = (preset: AggregatedPreset, name: string) =>
  changePresets(
    [preset],
    ({ sn, shares }) => ({ sn, data: shares.map(({ guid, serial }) => ({ guid, name, serial })) }),
    postPresetUpdateName,
    ({ sn }) => findShare(sn, preset.serial)?.name === name,
  );

export const deleteScenes = async (presets: readonly AggregatedPreset[]) =>
  presets.length === 0
    ? undefined
    : changePresets(
        presets,
        ({ sn, shares }) => ({
          sn,
          data: shares.map(({ guid }) => guid),
          info: [{ serials: [...new Set(shares.map(({ serial }) => serial))] }],
        }),
        postPresetDelete,
        ({ sn, data }) => !getPresetListCache(sn).some(({ guid }) => data.includes(guid)),
        deleteOnReturn,
      );

/**
 * Deletes the shares of a device that is away once it is back. It would bring them into the next preset with the same
 * serial.
 */
function deleteOnReturn(part: Parameters<typeof postPresetDelete>[0][number]): void {
  const isStillMeant = lasting(part.sn);
  const stop = watchDevices([part], () => {
    if (isStillMeant() && !canFollow(part.sn)) return;
    stop();
    if (!isStillMeant()) return;
    void repeatChange(() => postPresetDelete([part]), { isStillMeant, untilTaken: true }).then((failure) => {
      const action = formatMessage({ id: 'command-preset-delete' });
      if (failure) tellRefusal(part.sn, failure, `${action}${colon()}${describeRefusal(failure)}`);
    });
  });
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
