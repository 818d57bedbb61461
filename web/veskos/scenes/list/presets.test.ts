import { expect, test } from 'vitest';
import { Seeded, startLivePresets } from '../../../../tests/support/livePresets';
import { A, B } from '../../../../tests/support/showBench';
import { deviceManager } from '../../device/core/DeviceManager';
import type { AggregatedPreset } from '../../device/presets/presetList';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { deleteScenes, readPresetList, renameScene } from './changePresets';
import { getPresetLook } from './presetLook';
import { findPreset } from './presets';

test('a deleted preset that a backup brings back under its old guids is whole again', async () => {
  const { service, expectTruePage } = await startLivePresets();
  const saved = [A, B].map((sn) => structuredClone(service.state.devices[sn]?.presetList ?? []));
  const film = findPreset(Seeded.film);
  expect(await deleteScenes(film ? [film] : [])).toBeUndefined();
  await expectTruePage();

  service.happen(({ state }) => {
    for (const [at, sn] of [A, B].entries()) {
      const device = state.devices[sn];
      if (device) device.presetList = saved[at] ?? [];
    }
  });
  await Promise.all([A, B].map(readPresetList));
  await expect.poll(() => findPreset(Seeded.film)?.sceneInfoList.map(({ sn }) => sn)).toEqual([A, B]);
});

test('a preset that has no window for its screen is pictured on the screen as it is now', async () => {
  await startLivePresets();
  const film = findPreset(Seeded.film) as AggregatedPreset;
  const withoutWindow = film.sceneInfoList.map((share) => ({
    ...share,
    screens: share.screens.map((screen) => ({ ...screen, window: { x: 0, y: 0, width: 0, height: 0 } })),
  }));
  const look = getPresetLook(film);
  expect(look?.screen.width).toBeGreaterThan(0);
  expect(getPresetLook({ ...film, sceneInfoList: withoutWindow })).toEqual(look);
});

test('a preset is deleted and renamed on all its devices, also before one of them has listed it', async () => {
  const { service, expectTruePage } = await startLivePresets();
  const get = (serial: number) => findPreset(serial) as AggregatedPreset;
  const readNames = (serial: number) =>
    [A, B].map((sn) => service.state.devices[sn]?.presetList.find((one) => one.serial === serial)?.name);
  deviceManager.changeDeviceSection(A, DeviceStoreKey.presetList, () => []);
  deviceManager.markDeviceDataDirty(A, [DeviceStoreKey.presetList]);
  const changes = [deleteScenes([get(Seeded.film)]), renameScene(get(Seeded.slides), 'Talk')];
  expect(await Promise.all(changes)).toEqual([undefined, undefined]);
  expect([readNames(Seeded.film), readNames(Seeded.slides)]).toEqual([
    [undefined, undefined],
    ['Talk', 'Talk'],
  ]);
  await expectTruePage();
});
