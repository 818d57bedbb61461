import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { deviceManager } from '../../device/core/DeviceManager';
import { isOrphan } from '../../device/presets/orphanShares';
import { getPresetId, isLoadable } from '../../device/presets/presetList';
import { BizDataTag } from '../../foundation/enums/messages';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { watchFields } from '../../foundation/stores/storeFields';
import { stopAll } from '../../foundation/utils/stopAll';
import type { ConsoleWorkerBridge } from '../../worker/ConsoleWorkerBridge';
import type { WorkerPreset, WorkerPresetShare } from '../../worker/modelTypes';
import { beforeNextPaint, onlyChanges } from './sendChanges';

/** Sends the presets of the project, by which the worker knows what a preset key is about. */
export function mirrorPresets(bridge: ConsoleWorkerBridge): () => void {
  const send = onlyChanges((presets: WorkerPreset[]) => bridge.sendBizData(BizDataTag.presetTag, presets));
  const { request, cancel } = beforeNextPaint(() => send(readWorkerPresets()));
  // A desk that is there already is lit in the same breath, and by these.
  send(readWorkerPresets());
  return stopAll(
    cancel,
    watchFields(useDeviceListStore, ['deviceList'], request),
    deviceManager.watchSection(DeviceStoreKey.presetList, request),
  );
}

/** Gives the presets of the project, each with its shares on all devices. */
export function readWorkerPresets(): WorkerPreset[] {
  const presets = new Map<number, WorkerPreset & { sceneInfoList: WorkerPresetShare[] }>();
  for (const share of useDeviceListStore.getState().deviceList.flatMap(({ sn }) => listShares(sn))) {
    const { serial, guid, name } = share;
    const preset = presets.get(serial) ?? { serial, guid, name, sceneInfoList: [] };
    preset.sceneInfoList.push(share);
    presets.set(serial, preset);
  }
  return [...presets.values()];
}

/** Lists a device's shares of presets, as the worker and the keys of the desk know them. Orphans are left out. */
const listShares = (sn: string): WorkerPresetShare[] =>
  (deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.presetList) ?? [])
    .filter((share) => !isOrphan(sn, share))
    .map((share) => {
      const { guid, serial, name, currentRegion, screens } = share;
      return {
        sn,
        guid,
        serial,
        name,
        presetId: getPresetId(share),
        currentRegion: isLoadable(share) ? currentRegion : undefined,
        screens: screens.map((screen) => ({ guid: screen.guid, exist: screen.exist })),
      };
    });
