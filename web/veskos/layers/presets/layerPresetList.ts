// The list of layer presets. No report tells of them, so the page reads the list with the project, whenever the set of
// devices that answer has changed, after a lost connection, and after each action of its own.

import { createQueue } from '../../../common/createQueue';
import { isEqual } from '../../../common/isEqual';
import { changeAndRead } from '../../api/changes/confirmChange';
import { type ChangeReply, cancelledReply, type Failure, isSuccess } from '../../api/client/serviceReply';
import { getLayersLayerPresetListDetail } from '../../api/endpoints/layers';
import { atEnd } from '../../api/stores/owners';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { lasting } from '../../api/stores/terms';
import { deviceManager, givesData } from '../../device/core/DeviceManager';
import { normalizeName } from '../../device/texts/names';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { stopAll } from '../../foundation/utils/stopAll';
import { findLayerPreset, type LayerPreset, useLayerPresetStore } from './layerPresetStore';

/** Reads the presets of a project, and gives the refusal. An answer after the end of the project changes nothing. */
async function fetchLayerPresetListDetail(projectId: string): Promise<Failure | undefined> {
  const isSameProject = lasting();
  const reply = await getLayersLayerPresetListDetail({ projectId });
  if (!isSameProject()) return cancelledReply();
  if (!isSuccess(reply)) {
    useLayerPresetStore.setState({ listFailure: reply });
    return reply;
  }
  const layerPresetList = (reply.data?.list ?? []).flatMap(({ sn, layerPresetDetailInfo }) =>
    layerPresetDetailInfo.list.map((preset): LayerPreset => ({ ...preset, sn })),
  );
  useLayerPresetStore.setState(({ nameList }) => ({
    layerPresetListModel: layerPresetList,
    projectId,
    listFailure: undefined,
    // In an empty list no name can be taken, so one that never came, as after a deletion elsewhere, is free again.
    nameList: nameList.filter(
      (pending) => layerPresetList.length > 0 && !layerPresetList.some((preset) => isNamed(preset, pending)),
    ),
  }));
  return undefined;
}

const isNamed = ({ sn, general }: LayerPreset, pending: { sn: string; name: string }) =>
  sn === pending.sn && normalizeName(general.name) === normalizeName(pending.name);

const inTurn = createQueue();
let reading: Promise<Failure | undefined> = Promise.resolve(undefined); // @owner request
let isAskedAgain = false;

/**
 * Reads the list of the open project again. One reading runs at a time, so that no older answer replaces a newer one,
 * and all who ask meanwhile share the next. Gives the failure, if there is one.
 */
export function reloadLayerPresets(): Promise<Failure | undefined> {
  if (isAskedAgain) return reading;
  isAskedAgain = true;
  reading = inTurn(async () => {
    isAskedAgain = false;
    const { project } = useProjectDeviceStore.getState();
    return project && fetchLayerPresetListDetail(project.identify);
  });
  return reading;
}

/**
 * Whether a device still has a preset. Another console may have deleted it, and its id may name a new one by now. No
 * report tells of that, so the list is read first.
 */
export async function isStillListed(preset: LayerPreset): Promise<boolean> {
  await reloadLayerPresets();
  const now = findLayerPreset(preset.sn, preset.layerPresetId);
  return now !== undefined && isEqual(now, { ...preset, general: now.general });
}

export const filterLayerPresetList = (sn: string | undefined) =>
  useLayerPresetStore.getState().layerPresetListModel.filter((preset) => preset.sn === sn);

/** Confirms a change of a device's presets. `isDone` gets its list as it is then. */
export const confirmPresets = (
  sn: string,
  request: Promise<ChangeReply>,
  isDone: (presets: readonly LayerPreset[]) => boolean,
): Promise<Failure | undefined> => changeAndRead(request, reloadLayerPresets, () => isDone(filterLayerPresetList(sn)));

/**
 * Reads the list with the project, and when the service or a device of the project comes back. Gives the function that
 * ends this.
 */
export function followLayerPresets(): () => void {
  const answering = new Set<string>();
  void reloadLayerPresets();
  return stopAll(
    atEnd('project', () => void reloadLayerPresets()),
    // A reading may have failed for want of a connection, or another console may have changed presets without one.
    serviceConnectionAtom.subscribe(({ state }) => state === 'connected' && void reloadLayerPresets()),
    deviceManager.watchSection(DeviceStoreKey.baseInfo, (sn, device) => {
      if (givesData(device) === answering.has(sn)) return;
      if (!answering.delete(sn)) answering.add(sn);
      void reloadLayerPresets();
    }),
  );
}
