import { expect, onTestFinished, vi } from 'vitest';
import { deviceManager } from '../../web/veskos/device/core/DeviceManager';
import { RegionUsage } from '../../web/veskos/foundation/enums/keyArea';
import { DeviceStoreKey } from '../../web/veskos/foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo, readDeviceLayerList } from '../../web/veskos/foundation/stores/readDeviceSections';
import { presetsAtom } from '../../web/veskos/scenes/list/presets';
import { listLoads } from '../../web/veskos/scenes/load/PresetLoad';
import { closePresetDialog } from '../../web/veskos/scenes/panel/presetDialog';
import { startPresets } from '../../web/veskos/scenes/startPresets';
import { startLiveSwitching, untilAtRest } from './liveSwitching';
import { A, B } from './showBench';

/** The serials of the presets that the show starts with. */
export enum Seeded {
  opening = 1,
  keynote,
  panelTalk,
  slides,
  film,
  captions,
}

/** The regions in which presets are shown, by the names of these presets. */
export const readMarks = () =>
  Object.fromEntries(
    presetsAtom.get().flatMap(({ name, currentRegion }) => (currentRegion ? [[name, RegionUsage[currentRegion]]] : [])),
  );

export const untilDetailsRead = () =>
  expect
    .poll(() => presetsAtom.get().every(({ sceneInfoList }) => sceneInfoList.every(({ detail }) => detail)))
    .toBe(true);

/** Waits until a load has begun, and does not wait for earlier edits any more. */
export const untilUnderWay = () =>
  expect.poll(() => listLoads().some(({ seq }) => seq > 0), { interval: 1 }).toBe(true);

const byId = <Layer extends { layerId: number }>(layers: readonly Layer[] = []) =>
  layers.toSorted((a, b) => a.layerId - b.layerId);

const listHeads = (presets: readonly { guid: string; name: string; currentRegion: number }[] = []) =>
  presets.map(({ guid, name, currentRegion }) => ({ guid, name, currentRegion }));

/** Starts the live console with its presets. */
export async function startLivePresets() {
  const live = await startLiveSwitching();
  onTestFinished(startPresets());
  onTestFinished(closePresetDialog);
  await untilDetailsRead();

  /** Waits until the page shows what the devices have, and nothing is pending. */
  async function expectTruePage(): Promise<void> {
    const compare = () => {
      for (const sn of [A, B]) {
        const device = live.service.state.devices[sn];
        expect(readDeviceBaseInfo(sn)?.status).toBe(device?.baseInfo.status);
        expect(byId(readDeviceLayerList(sn))).toEqual(byId(device?.layerList));
        const listed = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.presetList);
        expect(listHeads(listed)).toEqual(listHeads(device?.presetList));
      }
      expect(listLoads()).toEqual([]);
    };
    await vi.waitFor(compare, { timeout: 30_000 });
    await untilAtRest();
  }
  return { ...live, expectTruePage };
}
