import { expect, test } from 'vitest';
import { Seeded, startLivePresets } from '../../../../tests/support/livePresets';
import { A, B } from '../../../../tests/support/showBench';
import { deleteScenes, readPresetList } from './changePresets';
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
